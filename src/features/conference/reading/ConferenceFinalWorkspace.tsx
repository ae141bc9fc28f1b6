/*
 * Puts together the page of a finished session from the replay, the minutes and the transcript.
 * The providers enclose the whole layout, so the player in the media column and the transcript in
 * the sidebar can share captions and the playback position. The transcript also supplies the
 * sources to which statements in the summary lead back. The caller owns the sidebar tab and the
 * language of the summary, whereas the transcript keeps a language of its own.
 */
import { type ReactNode, useMemo, useState } from 'react';
import { ConferenceTranslationSelect } from '#features/live/conference/ConferenceTranslationSelect.tsx';
import type { JumpToSource } from '#features/moments/playback/useSourceJump.ts';
import type { LabelSpeaker } from '#features/moments/transcript/speakerLabels.ts';
import { SourceJumpProvider } from '#features/summary/evidence/SourceJumpProvider.tsx';
import { useTranslation } from '#i18n/texts.ts';
import type {
  EditableTranscript,
  EditableTranscriptSegment,
} from '#models/transcripts/editableTranscript.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { FileTextIcon } from '#ui/icons/icons.ts';
import {
  type ConferenceMediaColumn,
  ConferenceSessionLayout,
} from '../layout/ConferenceSessionLayout.tsx';
import type { ConferenceSidebarTab } from '../useConferenceSessionTab.ts';
import { ConferenceCaptionProvider } from './ConferenceCaptionProvider.tsx';
import { ConferencePlaybackPositionProvider } from './ConferencePlaybackPositionProvider.tsx';
import { ConferenceReplayTranscript } from './ConferenceReplayTranscript.tsx';
import { SessionMinutes, type SessionMinutesProps } from './SessionMinutes.tsx';
import { resolveTranscriptSource } from './transcriptSources.ts';
import { transcriptTranslationLanguages, translateTranscript } from './transcriptTranslations.ts';

interface FinalTranscriptProps {
  transcript: EditableTranscript | null;
  /** Language in which the transcript is shown at first. Empty for the original. */
  firstLanguage: string;
  speakerLabel: LabelSpeaker;
  onSeekRecording?: (time: number) => void;
  onAskAI?: (segment: EditableTranscriptSegment) => void;
}

/** Shows the transcript in the language that the user has chosen. */
function FinalTranscript({ transcript, firstLanguage, ...actions }: FinalTranscriptProps) {
  const { t } = useTranslation();
  // The first language counts only on mounting; a later change of the summary's language leaves
  // this choice alone. The wish is kept even while it cannot be met: with "de" wanted and no
  // translations yet, the original is shown, and German appears as soon as "de" is in the list.
  const [chosenLanguage, choose] = useState(firstLanguage);
  const languages = useMemo(() => transcriptTranslationLanguages(transcript), [transcript]);
  // Show the original until the chosen translation has loaded.
  const chosen = languages.includes(chosenLanguage) ? chosenLanguage : '';
  // A missing transcript stays null here and leads to the empty state below.
  const shown = useMemo(
    () => transcript && translateTranscript(transcript, chosen),
    [transcript, chosen],
  );
  // The element stays the same object until the languages or the choice change, so React can skip
  // rendering it again.
  const action = useMemo(
    () => <ConferenceTranslationSelect languages={languages} value={chosen} onChange={choose} />,
    [languages, chosen],
  );
  // A transcript without segments is treated like a missing one.
  if (!shown || transcript?.segments.length === 0)
    return <EmptyState icon={FileTextIcon} title={t('detail.noTranscript')} />;
  return <ConferenceReplayTranscript {...actions} editable={shown} action={action} />;
}

/**
 * The first language is left out because it is taken from the language of the summary.
 */
interface ConferenceFinalWorkspaceProps
  extends Omit<FinalTranscriptProps, 'firstLanguage'>, SessionMinutesProps, ConferenceMediaColumn {
  /** Jumps from a statement in the summary to its source in the transcript. Undefined without a transcript. */
  jumpToSource?: JumpToSource;
  schedule?: ReactNode;
  sidebarTab: ConferenceSidebarTab;
  onSidebarTabChange: (tab: ConferenceSidebarTab) => void;
}

/**
 * Declared outside the component so that its identity is stable; a new array on each render would
 * defeat the memo of the source resolver.
 */
const noSegments: EditableTranscriptSegment[] = [];

/** Shows a session that is over, with its replay, summary and transcript. The transcript follows the replay. */
export default function ConferenceFinalWorkspace({
  transcript,
  speakerLabel,
  onSeekRecording,
  onAskAI,
  jumpToSource,
  media,
  mediaInfo,
  schedule,
  sidebarTab,
  onSidebarTabChange,
  ...minutes
}: ConferenceFinalWorkspaceProps) {
  const { t } = useTranslation();
  const segments = transcript?.segments ?? noSegments;
  // Rebuilt when the segments or the speaker labels change, so a renamed speaker is picked up.
  // This saves work only if the caller passes the same speakerLabel function between renders.
  const resolveSource = useMemo(
    () => resolveTranscriptSource(segments, speakerLabel),
    [segments, speakerLabel],
  );
  // The media element is created by the caller but rendered inside these providers, so it reads
  // their contexts.
  return (
    <ConferenceCaptionProvider
      transcript={transcript}
      transcriptVisible={sidebarTab === 'transcript'}
    >
      <ConferencePlaybackPositionProvider>
        <SourceJumpProvider jump={jumpToSource ?? null} resolveSource={resolveSource}>
          <div data-conference-reading="" className="contents min-h-0 flex-1 flex-col lg:flex">
            <ConferenceSessionLayout
              media={media}
              mediaInfo={mediaInfo}
              summary={<SessionMinutes {...minutes} />}
              transcript={
                <FinalTranscript
                  transcript={transcript}
                  firstLanguage={minutes.documentLanguage}
                  speakerLabel={speakerLabel}
                  onSeekRecording={onSeekRecording}
                  onAskAI={onAskAI}
                />
              }
              transcriptLabel={t('detail.transcriptTab')}
              schedule={schedule}
              value={sidebarTab}
              onValueChange={onSidebarTabChange}
            />
          </div>
        </SourceJumpProvider>
      </ConferencePlaybackPositionProvider>
    </ConferenceCaptionProvider>
  );
}
