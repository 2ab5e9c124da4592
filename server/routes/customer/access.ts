import { refuse, type Ask } from '../../answers'
import { findClient } from '../../data/customers'
import { mayChange, mayRead, worksWith } from '../../data/customerRights'
import type { Client } from '../../data/customerTypes'

export function needClient(ask: Ask, id: unknown): Client {
  const me = ask.user()
  const client = findClient(id) ?? refuse(404, '客户不存在或已删除')
  return mayRead(client, me) ? client : refuse(403, '只能查看本机构的客户')
}

export function servedClient(ask: Ask, id: unknown): Client {
  const client = needClient(ask, id)
  return worksWith(ask.user(), client) ? client : refuse(403, '该客源还不属于你')
}

export function ownClient(ask: Ask, id: unknown): Client {
  const client = needClient(ask, id)
  return mayChange(client, ask.user()) ? client : refuse(403, '只有该客户的维护人可以操作')
}
