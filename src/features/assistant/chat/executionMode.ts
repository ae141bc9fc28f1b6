/** How freely the assistant may act: alone, after asking, or not at all. */
export const executionModes = ['auto', 'ask', 'chat'] as const;

export type ExecutionMode = (typeof executionModes)[number];

export const isExecutionMode = (value: unknown): value is ExecutionMode =>
  executionModes.includes(value as ExecutionMode);
