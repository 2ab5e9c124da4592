/** Lets the user write a comment or reply, and keeps unsent texts. */
import { reactive } from 'vue'
import { holdInput, inputsOn } from '@/composables/keptInput'
import { actionsOf } from '@/composables/action'
import { currentPage } from '@/platform/pages'
import { present } from '@/platform/present'
import type { Id } from '@/model/answer'
import { isLoggedIn } from '@/store/login'
import { storedSession } from '@/store/session'
import { ShowToast } from '@/platform/dialogs'
import EnterInput from './EnterInput.vue'

export interface InputOptions {
  /** What the text is about. An unsent text comes back the next time the user writes about the same thing. */
  about: string
  /** The id of the comment that the user answers. Pass it if the replies to several comments share one `about`.
   *  Otherwise, if the user answers two comments with the same text, the second reply can be taken for a double tap and
   *  isn't sent. */
  to?: Id
  placeText?: string
  maxlength?: number
  /** The field is at least two lines high, and the button is always shown. */
  boxed?: boolean
  busyText?: string
  /** If given, a text of nothing but spaces isn't sent, and this toast says why. */
  blankText?: string
  failed?: string
  /** If this fails, the text is kept. */
  submit(text: string): Promise<unknown>
}

/** An unsent text, which survives a reload of the app. */
function newDraft(about: string) {
  const draft = reactive({ text: '' })
  const name = `comment ${about}`
  const held = { name, draft, drop: () => {}, inputs: 0, onItsWay: '', to: undefined as Id | undefined }
  const { id, kept = '', drop } = holdInput(name, () => draft.text || held.onItsWay || undefined)
  draft.text = kept
  return Object.assign(held, { id, drop })
}
const drafts = new Map<string, ReturnType<typeof newDraft>>()

/** Resolves to the text that was sent, or to undefined if none was. */
export function enterInput({
  about,
  to,
  blankText,
  failed,
  submit,
  ...look
}: InputOptions): Promise<string | undefined> {
  // Unsent texts are kept for each user apart.
  const key = `${storedSession()?.userinfo?.id} ${about}`
  if (!drafts.has(key)) drafts.set(key, newDraft(about))
  const held = drafts.get(key)!
  const { name, draft } = held
  held.inputs++
  held.to = to
  // If the user closes the input and opens it again, it doesn't show a text that is still being sent.
  if (draft.text === held.onItsWay) draft.text = ''
  const page = currentPage()
  const act = actionsOf(page)
  return new Promise((resolve) => {
    let sending: Promise<boolean> | undefined
    async function deliver() {
      const { text } = draft
      held.onItsWay = text
      try {
        await submit(text)
      } catch (failure) {
        // What the user has typed meanwhile stands below the text that couldn't be sent.
        const since = draft.text === held.onItsWay ? '' : draft.text
        draft.text = since ? `${text}\n${since}` : text
        throw failure
      } finally {
        if (held.onItsWay === text) held.onItsWay = ''
      }
      // Clears the sent text, unless the user has closed the input meanwhile and begun another text.
      if (draft.text === text && held.to === to) draft.text = ''
      resolve(text)
      return true
    }
    async function send() {
      if (blankText && !draft.text.trim()) {
        ShowToast(blankText)
        return false
      }
      const sent = await act(() => (sending = deliver()), { of: `${name} ${to ?? ''} ${draft.text}`, failed })
      // The login has expired, and the login page has closed the input. After the login the user returns to this text.
      if (page && !sent && !isLoggedIn()) inputsOn(page)[name] = held.id
      return sent
    }
    present(() => Promise.resolve({ default: EnterInput }), { ...look, draft, send })
      // If the user closes the input while its text is being sent, wait for the result. After a success, `deliver` has
      // already resolved the promise with the text, so `resolve(undefined)` below changes nothing.
      .catch(() => sending)
      .catch(() => {})
      .then(() => {
        resolve(undefined)
        if (--held.inputs || draft.text) return
        held.drop()
        drafts.delete(key)
      })
  })
}
