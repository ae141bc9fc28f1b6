/*
 * Shows each speaker with an avatar, a name that may be editable, a summary and key points. The
 * provider around the section receives the labels of all speakers, and each entry looks up its
 * tone by the same kind of label. Edit paths are built from the position of the speaker, so the
 * order of the list must match the record.
 */
import type { SpeakerItem, SummarySection } from '#models/summary/records.ts';
import { cn } from '#ui/base/cn.ts';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { useToneClass } from '#ui/environment/personTones.ts';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import { SummarySectionShell } from '../card/SummarySectionShell.tsx';
import { EvidenceBlock } from '../evidence/EvidenceBlock.tsx';
import { DividedList } from '../text/DividedList.tsx';
import { KeyPointList } from '../text/KeyPointList.tsx';
import { LineClampText } from '../text/LineClampText.tsx';
import { SpeakerNameControl } from './SpeakerNameControl.tsx';
import './speakers.css';

function Speaker({ speaker, index }: { speaker: SpeakerItem; index: number }) {
  // Called without names, unlike in the participant list, because `PersonToneProvider` around the
  // section receives them.
  const toneOf = useToneClass();
  // Has to be formed with `speakerLabel`, as for the provider, or the tone would be looked up
  // under a different name.
  const name = speakerLabel(speaker.name);
  // The speaker id comes from the first mention in the annotated name. Without one it is
  // undefined, and the name is shown as plain text.
  const { speaker_text, summary, key_points, sources } = speaker;
  // Extended below for each field: the summary of the second speaker has the path
  // `speakersTemplate`, `speakers`, 1, `summary`. Key points use `keyPoints` here, although the
  // record calls them `key_points`.
  const path = ['speakersTemplate', 'speakers', index];
  return (
    <EvidenceBlock sources={sources} className={cn('vl-final-summary-speaker', toneOf(name))}>
      <span aria-hidden className="vl-tone-bar" />
      <div className="flex min-w-0 items-center gap-2.5">
        <Avatar name={name} size={30} />
        <SpeakerNameControl name={name} speakerId={speaker_text?.name?.mentions[0]?.speakerId} />
      </div>
      <div className="vl-final-summary-speaker__summary">
        <LineClampText
          text={summary}
          annotation={speaker_text?.summary}
          lines={3}
          editField={{ path: [...path, 'summary'], limit: 8192 }}
        />
      </div>
      <KeyPointList points={key_points} owner={speaker} editPath={[...path, 'keyPoints']} />
    </EvidenceBlock>
  );
}

/** Shows for each speaker a summary of what they have said. */
export const SpeakersSection = ({ section }: { section: SummarySection<'speakers'> }) => (
  <PersonToneProvider names={section.speakers.map(({ name }) => speakerLabel(name))}>
    <SummarySectionShell section={section} count={section.speakers.length}>
      <DividedList>
        {section.speakers.map((speaker, index) => (
          <Speaker key={index} speaker={speaker} index={index} />
        ))}
      </DividedList>
    </SummarySectionShell>
  </PersonToneProvider>
);
