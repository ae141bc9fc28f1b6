interface RunningTurn {
  control: AbortController;
  /** Absent while a proposal is carried out. */
  idempotencyKey?: string;
}

/** What the assistant is at work on: at most one thing in each thread, by the key of the thread. */
export function createRunningTurns() {
  const turns = new Map<string, RunningTurn>();
  return {
    get: (key: string) => turns.get(key),
    begin(key: string, idempotencyKey?: string): AbortSignal {
      const control = new AbortController();
      turns.set(key, { control, idempotencyKey });
      return control.signal;
    },
    /** Answers whether it was still the one that ran. */
    end: (key: string, signal: AbortSignal): boolean =>
      turns.get(key)?.control.signal === signal && turns.delete(key),
    abort(key: string): void {
      turns.get(key)?.control.abort();
      turns.delete(key);
    },
    abortAll(): void {
      for (const { control } of turns.values()) control.abort();
      turns.clear();
    },
  };
}

export type RunningTurns = ReturnType<typeof createRunningTurns>;
