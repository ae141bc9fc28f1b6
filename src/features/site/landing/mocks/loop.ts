export interface Beat {
  /** In seconds from the start of the loop. */
  at: number;
  run: () => void;
}

export interface Loop {
  play(): void;
  /** Keeps its place. */
  pause(): void;
}

/** Runs the beats in time, again and again. It begins paused. */
export function createLoop(beats: readonly Beat[], length: number): Loop {
  const inOrder = beats.toSorted((first, second) => first.at - second.at);
  let next = 0;
  /** Milliseconds into the loop, as of `since`. */
  let position = 0;
  let since = 0;
  let timer: ReturnType<typeof setTimeout> | undefined;

  function schedule(): void {
    const beat = inOrder[next];
    const due = (beat?.at ?? length) * 1000;
    since = performance.now();
    timer = setTimeout(() => {
      position = beat ? due : 0;
      next = beat ? next + 1 : 0;
      schedule();
      beat?.run();
    }, due - position);
  }

  return {
    play() {
      if (timer === undefined) schedule();
    },
    pause() {
      if (timer === undefined) return;
      clearTimeout(timer);
      timer = undefined;
      position += performance.now() - since;
    },
  };
}
