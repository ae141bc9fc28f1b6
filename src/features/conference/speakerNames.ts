import type { ConferenceSessionRecord } from '#models/conferences/session.ts';
import { t } from '#i18n/texts.ts';

/** Who speaks in a session, in one text. */
export const speakerNames = ({ speakers }: Pick<ConferenceSessionRecord, 'speakers'>): string =>
  speakers.map(({ name }) => name).join(t('conference.nameSeparator'));
