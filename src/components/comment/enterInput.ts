/** The text entry for every comment and reply. */
import { reactive } from 'vue'
import { holdInput, inputsOn } from '@/composables/keptInput'
import { actionsOf } from '@/composables/action'
import { noteEntered } from '@/platform/entered'
import { currentPage } from '@/platform/pages'
import { present } from '@/platform/present'
import type { Id } from '@/model/answer'
import { isLoggedIn } from '@/store/login'
import { storedSession } from '@/store/session'
import { ShowToast } from '@/platform/dialogs'
import EnterInput from './EnterInput.vue'

export interface InputOptions {
  /** What the text is about: one that was not sent is there again when the same is answered next time. */
  about: string
  /** Whom it is for, where one text about the same may go to several. */
  to?: Id
  placeText?: string
  maxlength?: number
  /** A field of several lines with a button that is always there, in place of the growing line. */
  boxed?: boolean
  /** Shown while the text is on its way. */
  busyText?: string
  /** Said of a text that is blank; it is not sent then. */
  blankText?: string
  /** Said when it was not taken. */
  failed?: string
  /** Sends the text. When it fails the input stays open with the text. */
  submit(text: string): Promise<unknown>
}

/** A text that has not been sent; it outlasts a reload. */
function newDraft(about: string) {
  const draft = reactive({ text: '' })
  const name = `comment ${about}`
  const held = { name, draft, drop: () => {}, inputs: 0, onItsWay: '', to: undefined as Id | undefined }
  const { id, kept = '', drop } = holdInput(name, () => draft.text || held.onItsWay || undefined)
  draft.text = kept
  return Object.assign(held, { id, drop })
}
const drafts = new Map<string, ReturnType<typeof newDraft>>()

/** Settles with the text once it was sent, or with nothing when the input was closed. */
export function enterInput({
  about,
  to,
  blankText,
  failed,
  submit,
  ...look
}: InputOptions): Promise<string | undefined> {
  // Nobody finds the words of whoever was logged in before.
  const key = `${storedSession()?.userinfo?.id} ${about}`
  if (!drafts.has(key)) drafts.set(key, newDraft(about))
  const held = drafts.get(key)!
  const { name, draft } = held
  held.inputs++
  held.to = to
  // Whoever closes the input while it sends, and opens it again, writes something new.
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
        // What has been written since, and isn't on its way itself, follows it.
        const since = draft.text === held.onItsWay ? '' : draft.text
        draft.text = since ? `${text}\n${since}` : text
        throw failure
      } finally {
        if (held.onItsWay === text) held.onItsWay = ''
      }
      // The input may have been closed and opened again meanwhile: what has been sent must not stand there as unsent.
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
      if (sent || isLoggedIn()) return sent
      // It would lie over the login, which leads back to this page: the text is there again.
      if (page) {
        noteEntered(page)
        inputsOn(page)[name] = held.id
      }
      return true
    }
    present(() => Promise.resolve({ default: EnterInput }), { ...look, draft, send })
      // Closed while the text is on its way: it still counts when it arrives.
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
