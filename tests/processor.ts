/** Spreads the test workers over the processors. */
import { execFileSync } from 'node:child_process'
import { readFileSync } from 'node:fs'
import { availableParallelism, cpus } from 'node:os'

function limitIn(file: string): number {
  try {
    const [time = 0, period = 100_000] = readFileSync(file, 'utf8').split(' ').map(Number)
    return time > 0 ? Math.ceil(time / period) : Infinity
  } catch {
    return Infinity
  }
}

/** How many processors the tests may use. In a container with a limit on processor time, Node.js 20 counts all
 *  processors of the host, so this also looks for the limit, in both places where Linux may keep it. */
export const usableProcessors = (): number =>
  Math.min(availableParallelism(), limitIn('/sys/fs/cgroup/cpu.max'), limitIn('/sys/fs/cgroup/cpu/cpu.cfs_quota_us'))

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
