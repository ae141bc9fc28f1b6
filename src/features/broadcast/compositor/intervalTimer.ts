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

/** Nothing where the browser cannot make one. */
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

/** Calls back at an even pace, also in a window that nobody sees, where the page's own timers sleep. Gives the end. */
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
