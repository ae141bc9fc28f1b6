import type { ConferenceSessionRecord } from '#records/conferences/session.ts';
import { t } from '#texts/texts.ts';

/** Who speaks in a session, in one text. */
export const speakerNames = ({ speakers }: Pick<ConferenceSessionRecord, 'speakers'>): string =>
  speakers.map(({ name }) => name).join(t('conference.nameSeparator'));
