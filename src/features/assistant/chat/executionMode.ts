import type { Translate } from '#i18n/texts.ts';

/** How freely the assistant may act: `auto` without asking, `ask` only with the user's consent, `chat` not at all. */
export const executionModes = ['auto', 'ask', 'chat'] as const;

export type ExecutionMode = (typeof executionModes)[number];

export const isExecutionMode = (value: unknown): value is ExecutionMode =>
  executionModes.includes(value as ExecutionMode);

export const executionModeText = (t: Translate, mode: ExecutionMode): string =>
  t('common.labelled', {
    label: t('chat.executionMode.label'),
    value: t(`chat.executionMode.${mode}`),
  });

/** Returns the next mode. After the last mode comes the first one again. */
export const nextExecutionMode = (mode: ExecutionMode): ExecutionMode =>
  executionModes[(executionModes.indexOf(mode) + 1) % executionModes.length]!;
