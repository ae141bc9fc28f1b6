import { normalizeName } from '#base/normalizeName.ts';
import { t } from '#i18n/texts.ts';

const rawLabel = /^(?:speaker[\s_]*)?(\d+)$/i;

/** Whether the label is empty or only a number from the service, so that the speaker still needs a name. */
export const isNameless = (label: string): boolean =>
  !normalizeName(label) || rawLabel.test(label.trim());

/** Returns a label such as "speaker_3" or "3" in the user's language. Any other name is returned unchanged. */
export function speakerLabel(label: string | null | undefined): string {
  const text = label?.trim() ?? '';
  const id = rawLabel.exec(text)?.[1];
  return id ? t('recorder.speakerN', { id }) : text;
}

/**
 * Translates all labels such as "speaker_3" in a text into the user's language. A number alone doesn't count as a label
 * here.
 */
export function replaceSpeakerLabels(text: string): string {
  return text.replace(/\bspeaker[\s_]?(\d+)\b/gi, (_label, id: string) =>
    t('recorder.speakerN', { id }),
  );
}
