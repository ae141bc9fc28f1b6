/*
 * Puts each speaker's card into a labelled list, or renders nothing without speakers. The index in
 * the key tells apart two speakers who have no id and share a name.
 */
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceSessionSpeakerRecord } from '#models/conferences/session.ts';
import { ConferenceSpeakerCard } from './ConferenceSpeakerCard.tsx';

export function ConferenceSpeakerList({
  speakers,
}: {
  speakers: readonly ConferenceSessionSpeakerRecord[];
}) {
  const { t } = useTranslation();
  if (speakers.length === 0) return null;
  return (
    <ul aria-label={t('conference.speakers')} className="flex flex-wrap gap-1">
      {speakers.map((speaker, index) => (
        <li key={`${speaker.speaker_id || speaker.name} ${index}`} className="max-w-full">
          <ConferenceSpeakerCard speaker={speaker} />
        </li>
      ))}
    </ul>
  );
}
