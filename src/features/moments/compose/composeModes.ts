import type { TextKey } from '#i18n/keys.ts';

/** The kinds of content that can be saved without a recording. */
export type SheetMode = 'multimodal' | 'link';

/** The sheet that is open on the record page, or "audio" if none is. */
export type ComposeMode = 'audio' | SheetMode;

export const composeModes: { mode: SheetMode; labelKey: TextKey }[] = [
  { mode: 'multimodal', labelKey: 'record.multimodalMode' },
  { mode: 'link', labelKey: 'record.linkMode' },
];
