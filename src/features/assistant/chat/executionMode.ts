/** How freely the assistant may act: alone, after asking, or not at all. */
export const executionModes = ['auto', 'ask', 'chat'] as const;

export type ExecutionMode = (typeof executionModes)[number];

export const isExecutionMode = (value: unknown): value is ExecutionMode =>
  executionModes.includes(value as ExecutionMode);

/** The one after it, or the first after the last. */
export const nextExecutionMode = (mode: ExecutionMode): ExecutionMode =>
  executionModes[(executionModes.indexOf(mode) + 1) % executionModes.length]!;
