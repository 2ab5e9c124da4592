/** The accounts to try the app with. */
export const testAccounts = [
  { phone: '13800000001', what: '普通读者' },
  { phone: '13800000002', what: '经纪人，属于一家机构' },
  { phone: '13800000003', what: '机构管理员' },
  { phone: '13800000004', what: '新读者，还没有填写兴趣' },
  { phone: '13800000005', what: '账号正在注销' },
  { phone: '13800000006', what: '青少年模式' },
]
