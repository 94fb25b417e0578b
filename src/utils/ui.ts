/** How pages speak to the user: toasts, the loading sign, questions, choices, a line to type in. */
import type { ModalAnswer, ModalOptions } from '@/components/CyberModal.vue'
import * as phone from '@/platform/dialogs'
import { showField } from '@/platform/form-fields'
import { topPage } from '@/platform/navigation'
import { soughtField } from './missing'

export interface Question {
  title?: string
  content?: string
  confirmText?: string
  /** An empty text leaves the button out. */
  cancelText?: string
  /** A tap beside it counts as "no"; otherwise only its buttons answer. */
  dismissible?: boolean
}

interface TypedQuestion extends Question {
  placeholder?: string
  /** What stands in the line at first. */
  value?: string
  maxlength?: number
  inputmode?: 'text' | 'numeric' | 'decimal' | 'tel'
}

/** Every page has a dialog of its own, which goes with it. */
type PageDialog = { ask: (options: ModalOptions) => Promise<ModalAnswer> } | undefined
const askOnPage = async (options: ModalOptions) => (topPage()?.refs.cyberModal as PageDialog)?.ask(options)

/** What a slow reader needs for a letter, in ms. */
const TO_READ_ONE = 120

function showToast(text: string, look?: Omit<phone.ToastOptions, 'title'>) {
  const title = text.trim()
  if (title) phone.showToast({ title, duration: Math.max(2000, TO_READ_ONE * title.length), ...look })
}

/** Says what a form still lacks, and leads there. */
function showMissing(why: string, look?: { icon: phone.ToastIcon }) {
  showToast(why, { inBar: true, ...look })
  showField(soughtField(why))
}

/** True when the user said yes. */
const confirm = async (question: Question) => await askOnPage({ title: '提示', ...question }) === true

/** A text to read, with one button. */
const inform = async (note: Omit<Question, 'cancelText'>) => void await askOnPage({ title: '提示', confirmText: '知道了', cancelText: '', dismissible: true, ...note })

/** The index of the chosen row; undefined when none was chosen. */
async function choose(title: string, choices: string[]): Promise<number | undefined> {
  const index = await askOnPage({ title, choices, dismissible: true })
  return typeof index === 'number' ? index : undefined
}

/** What the user typed, trimmed; undefined when they gave up. */
async function prompt({ placeholder = '', value = '', maxlength, inputmode, ...question }: TypedQuestion): Promise<string | undefined> {
  const text = await askOnPage({ ...question, line: { placeholder, value, maxlength, inputmode } })
  return typeof text === 'string' ? text.trim() : undefined
}

export const ui = { showToast, showMissing, showLoading: phone.showLoading, hideLoading: phone.hideLoading, confirm, inform, choose, prompt }
