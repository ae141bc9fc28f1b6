const workerScript = `
let timer;
onmessage = ({ data }) => {
  clearInterval(timer);
  if (data > 0) timer = setInterval(() => postMessage(0), data);
};
`;

interface IntervalWorker {
  worker: Worker;
  end(): void;
}

/** Returns undefined if the browser can't create the worker. */
function createIntervalWorker(): IntervalWorker | undefined {
  let address: string | undefined;
  const revoke = () => {
    if (address) URL.revokeObjectURL(address);
  };
  try {
    address = URL.createObjectURL(new Blob([workerScript], { type: 'text/javascript' }));
    const worker = new Worker(address);
    return {
      worker,
      end() {
        worker.terminate();
        revoke();
      },
    };
  } catch {
    revoke();
    return undefined;
  }
}

/**
 * Calls back at a constant interval, even in a hidden window, where browsers slow down the page's own timers. Returns a
 * function that stops the timer.
 */
export function startIntervalTimer(onTick: () => void, milliseconds: number): () => void {
  const interval = Math.max(1, milliseconds);
  let isStopped = false;
  const tick = () => {
    if (!isStopped) onTick();
  };
  const made = createIntervalWorker();
  const timer = made ? undefined : setInterval(tick, interval);
  if (made) {
    made.worker.onmessage = tick;
    made.worker.postMessage(interval);
  }
  return () => {
    isStopped = true;
    clearInterval(timer);
    if (!made) return;
    made.worker.onmessage = null;
    made.end();
  };
}
