/** Speaks, in a process of its own: to start a program holds a process up for as long as it has memory to hand on, and the backend has much. */
import { execFileSync } from 'node:child_process'
import { doJobs } from '../../core/child-jobs'

/** `manner` is said in the synthesiser's own options. */
export interface Speech { text: string; manner: string[] }

doJobs(({ text, manner }: Speech): Uint8Array<ArrayBuffer> => new Uint8Array(execFileSync(
  'espeak-ng', ['-v', 'cmn-latn-pinyin', ...manner, '--stdin', '--stdout'], { input: text, maxBuffer: 20 * 1024 * 1024, timeout: 10_000, stdio: ['pipe', 'pipe', 'ignore'] },
)))
