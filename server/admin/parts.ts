import type { Context } from '../service/core/call'

/** While a transaction runs, the app answers nobody. */
const PART_MS = 50
/** In which the server, which asks for its turn every now and then, finds the database free. */
const PAUSE_MS = 60

const pause = () => Atomics.wait(new Int32Array(new SharedArrayBuffer(4)), 0, 0, PAUSE_MS)

/** Does much work without anybody in the app noticing. Each piece is stored whole or not at all. */
export function inParts({ store }: Context, pieces: (() => void)[]) {
  let done = 0
  function doPart() {
    const end = performance.now() + PART_MS
    while (done < pieces.length && performance.now() < end) pieces[done++]()
  }
  while (done < pieces.length) {
    if (done) pause()
    store.transaction(doPart)
  }
}
