/** This rule checks calls that run after an `await`, when the user may already be on another page. There it forbids
 *  functions such as `push` from `@/platform/pages`, and toasts such as "已保存", which make sense only on the page
 *  that the user has left. Use the functions of `usePage()` instead: they don't disturb the other page. */
const BARE = new Set(['push', 'replace', 'replaceAll', 'back', 'currentPage'])
const TOASTS = new Set(['ShowToast', 'ShowSuccessToast', 'toast'])
/** Success messages that concern one page. Others, such as for a payment, may show on any page. */
const SUCCESS = /(?<!加入|复制|登录|手机号|切换|支付|未|下载|扫码|链接)成功$|^已(提交|保存|发送|关注|取消关注)$/
/** Modules whose functions only open pages. */
const LINKS = /^@\/composables\/.*\/(links|pages|itemPages|agreement|playVideo|byPhone)$/
const LATER = new Set(['then', 'catch', 'finally', 'setTimeout'])
/** Functions that open a dialog. Right after an `await` for one of them, the rule allows `push` and toasts: the user
 *  can't leave the page while the dialog is open. */
const QUESTIONS = new Set(['modal', 'actionSheet'])

const nameOf = ({ callee }) => (callee?.type === 'MemberExpression' ? callee.property.name : callee?.name)
const textsOf = (node) => {
  if (node?.type === 'ConditionalExpression') return [node.consequent, node.alternate].flatMap(textsOf)
  if (node?.type === 'TemplateLiteral') return [node.quasis.at(-1).value.cooked]
  if (node?.type === 'ObjectExpression') return node.properties.flatMap(({ value }) => textsOf(value))
  return typeof node?.value === 'string' ? [node.value] : []
}
const isSuccess = (node) => node?.name === 'done' || textsOf(node).some((text) => SUCCESS.test(text))
const isFunction = ({ type }) => /Function/.test(type)

function create(context) {
  const bare = new Set()
  const awaits = []
  const calls = []

  /** Whether the user may be on another page when the call runs: after an `await`, or in a callback such as that of
   *  `then`. Right after an `await` for a dialog, the user is still on the same page. */
  function isLate(node) {
    for (let { parent } = node; parent; { parent } = parent) {
      if (!isFunction(parent)) continue
      const last = awaits.filter(({ of, end }) => of === parent && end <= node.range[0]).at(-1)
      if (last) return !QUESTIONS.has(last.name)
      const { parent: user } = parent
      if (user?.type === 'CallExpression' && user.callee !== parent && LATER.has(nameOf(user))) return true
    }
    return false
  }

  return {
    ImportDeclaration({ source, specifiers }) {
      for (const { imported, local } of specifiers) {
        const leadsOn = source.value === '@/platform/pages' ? BARE.has(imported?.name) : LINKS.test(source.value)
        if (leadsOn) bare.add(local.name)
      }
    },
    AwaitExpression(node) {
      let of = node.parent
      while (of && !isFunction(of)) of = of.parent
      awaits.push({ of, end: node.range[1], name: nameOf(node.argument) })
    },
    CallExpression(node) {
      if (node.callee.type === 'Identifier') calls.push(node)
    },
    'Program:exit'() {
      for (const node of calls) {
        const { name } = node.callee
        if (TOASTS.has(name) && isSuccess(node.arguments[0]) && isLate(node))
          context.report({
            node,
            message: 'After an answer a success concerns its page alone: `say` of usePage() tells it.',
          })
        // Functions with a `page` argument know their page.
        if (!bare.has(name) || node.arguments[0]?.name === 'page' || !isLate(node)) continue
        context.report({ node, message: `After an answer "${name}" may meet another page: take it from usePage().` })
      }
    },
  }
}

export default { meta: { name: 'quorvi' }, rules: { 'own-page': { create } } }
