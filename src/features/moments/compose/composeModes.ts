import type { TextKey } from '#i18n/keys.ts';

/** What can be kept without a recording. */
export type SheetMode = 'multimodal' | 'link';

/** What the recording home is doing: "audio" while no sheet is open. */
export type ComposeMode = 'audio' | SheetMode;

export const composeModes: { mode: SheetMode; labelKey: TextKey }[] = [
  { mode: 'multimodal', labelKey: 'record.multimodalMode' },
  { mode: 'link', labelKey: 'record.linkMode' },
];
