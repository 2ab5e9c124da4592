/** Spreads the test workers over the processors. */
import { execFileSync } from 'node:child_process'
import { cpus } from 'node:os'

/** Keeps a test worker on one processor, with the browser and the back end that it starts. The workers use all
 *  processors anyway, and moving between them costs processor time, most of all in a virtual machine. */
export function stayOnOneProcessor(workers: number): void {
  const worker = process.env.TEST_PARALLEL_INDEX
  const processors = cpus().length
  // With more processors than workers, some would have nothing to do.
  if (!worker || processors > workers) return
  try {
    // Several runs at the same time begin with different processors.
    const processor = (Number(worker) + process.ppid) % processors
    execFileSync('taskset', ['-acp', String(processor), String(process.pid)])
  } catch {
    // Other systems than Linux have no `taskset`. There the worker runs on all processors.
  }
}
