/** Refuses route code that compares a stored user id with the caller's: `server/data/*Rights.ts` grants the rights. */
const STORED = new Set(['by', 'keeper', 'with_user', 'owner', 'asked'])

/**
 * Both `row.keeper` and a plain `keeper` give `keeper`; a literal gives undefined, which matches
 * nothing.
 */
const nameOf = (node) => (node.type === 'MemberExpression' ? node.property.name : node.name)
/** Matches `me.id`, `ask.me?.id` and `ask.user().id`. */
function isCaller(node) {
  // The parser wraps `ask.me?.id` in a ChainExpression, so the member must be taken out first.
  const { object, property } = node.type === 'ChainExpression' ? node.expression : node
  const caller = object?.type === 'CallExpression' ? object.callee : object
  return property?.name === 'id' && !!caller && ['me', 'user'].includes(nameOf(caller))
}

function create(context) {
  const check = (node, [one, other]) => {
    // Either order counts: `row.by === me.id` and `me.id === row.by` are both reported. A `same`
    // with fewer than two arguments is passed over.
    if (!one || !other || ![one, other].some(isCaller) || ![one, other].some((side) => STORED.has(nameOf(side)))) return
    context.report({ node, message: 'Ask a right in server/data/*Rights.ts instead of comparing the stored user.' })
  }
  return {
    BinaryExpression: (node) => /^[=!]==$/.test(node.operator) && check(node, [node.left, node.right]),
    CallExpression: (node) => nameOf(node.callee) === 'same' && check(node, node.arguments),
  }
}

export default { meta: { name: 'rights' }, rules: { 'beside-the-record': { create } } }
