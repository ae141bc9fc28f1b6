import { normalizeName } from '#base/normalizeName.ts';
import { t } from '#i18n/texts.ts';

const rawLabel = /^(?:speaker[\s_]*)?(\d+)$/i;

/** Whether nobody has said yet who it is. */
export const isNameless = (label: string): boolean =>
  !normalizeName(label) || rawLabel.test(label.trim());

/** A raw speaker label ("speaker_3", "3") as the user reads it; any other name stays. */
export function speakerLabel(label: string | null | undefined): string {
  const text = label?.trim() ?? '';
  const id = rawLabel.exec(text)?.[1];
  return id ? t('recorder.speakerN', { id }) : text;
}

/** The text with every raw speaker label in it as the user reads it. A number alone is no label. */
export function replaceSpeakerLabels(text: string): string {
  return text.replace(/\bspeaker[\s_]?(\d+)\b/gi, (_label, id: string) =>
    t('recorder.speakerN', { id }),
  );
}
