import { type ReactNode, type Ref, useMemo, useState } from 'react';
import { LiveSummaryPane } from '#features/summary/liveView/LiveSummaryPane.tsx';
import type { LiveContent } from '#models/live/liveContent.ts';
import { applyLiveSummaryLanguage } from '#models/liveSummary/language.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { LiveTranscriptPane } from '../transcript/LiveTranscriptPane.tsx';
import type { LiveTranscriptHandle, LiveTranscriptInput } from '../transcript/useLiveTranscript.ts';
import { ConferenceTranslationSelect } from './ConferenceTranslationSelect.tsx';
import { translationLanguageReader } from './liveTranslationLanguages.ts';

export interface ConferencePanesInput {
  state: Pick<LiveContent, 'segments' | 'partial' | 'summary'>;
  /** Whether the session is running. */
  live: boolean;
  heardHere?: boolean;
  transcriptPaneRef: Ref<LiveTranscriptHandle>;
  transcriptScrollRef: LiveTranscriptInput['scrollRef'];
  transcriptFollow: LiveTranscriptInput['follow'];
  /** Scrolls the transcript to the line on which a part of the summary is based. */
  onJumpToSegment: (segmentId: string) => void;
  onAskAI?: (line: LiveTranscriptSegment) => void;
  audioDropped?: boolean;
  summaryAction?: ReactNode;
  /** The language in which the panes are shown first. Empty for the original. */
  firstLanguage?: string;
  onLanguageChange?: (language: string) => void;
}

/** Returns the transcript and the summary of a session, both in the language that the reader chooses. */
export function useConferencePanes({
  state,
  live,
  heardHere,
  transcriptPaneRef,
  transcriptScrollRef,
  transcriptFollow,
  onJumpToSegment,
  onAskAI,
  audioDropped,
  summaryAction,
  firstLanguage = '',
  onLanguageChange,
}: ConferencePanesInput): Record<'transcript' | 'summary', ReactNode> {
  const [readLanguages] = useState(translationLanguageReader);
  const [chosen, setChosen] = useState(firstLanguage);
  function choose(language: string): void {
    setChosen(language);
    onLanguageChange?.(language);
  }
  const languages = readLanguages(state);
  // If there is currently no translation into the chosen language, show the original but keep the choice.
  const language = languages.includes(chosen) ? chosen : '';
  const summary = useMemo(
    () => applyLiveSummaryLanguage(state.summary, language),
    [state.summary, language],
  );
  const hasBegun = state.segments.length > 0 || state.partial !== undefined;
  const select = languages.length > 0 && (
    <ConferenceTranslationSelect languages={languages} value={language} onChange={choose} />
  );
  return {
    transcript: (
      <LiveTranscriptPane
        ref={transcriptPaneRef}
        segments={state.segments}
        partialSegment={state.partial}
        live={live}
        heardHere={heardHere}
        scrollRef={transcriptScrollRef}
        follow={transcriptFollow}
        audioDropped={audioDropped}
        language={language}
        languageControl={select}
        onAskAI={onAskAI}
      />
    ),
    summary: (
      <LiveSummaryPane
        summary={summary}
        segments={state.segments}
        live={live && hasBegun}
        onJumpToSegment={onJumpToSegment}
        action={
          (select || summaryAction) && (
            <>
              {select}
              {summaryAction}
            </>
          )
        }
      />
    ),
  };
}
