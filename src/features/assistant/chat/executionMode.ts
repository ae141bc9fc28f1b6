import type { Translate } from '#i18n/texts.ts';

/** How freely the assistant may act: alone, after asking, or not at all. */
export const executionModes = ['auto', 'ask', 'chat'] as const;

export type ExecutionMode = (typeof executionModes)[number];

export const isExecutionMode = (value: unknown): value is ExecutionMode =>
  executionModes.includes(value as ExecutionMode);

export const executionModeText = (t: Translate, mode: ExecutionMode): string =>
  t('common.labelled', {
    label: t('chat.executionMode.label'),
    value: t(`chat.executionMode.${mode}`),
  });

/** The one after it, or the first after the last. */
export const nextExecutionMode = (mode: ExecutionMode): ExecutionMode =>
  executionModes[(executionModes.indexOf(mode) + 1) % executionModes.length]!;
