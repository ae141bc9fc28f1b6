import { t } from '#i18n/texts.ts';
import type { ConferenceSessionRecord } from '#models/conferences/session.ts';

/** Returns the names of a session's speakers as one text. */
export const speakerNames = ({ speakers }: Pick<ConferenceSessionRecord, 'speakers'>): string =>
  speakers.map(({ name }) => name).join(t('conference.nameSeparator'));
