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
  /** The session runs. */
  live: boolean;
  heardHere?: boolean;
  transcriptPaneRef: Ref<LiveTranscriptHandle>;
  transcriptScrollRef: LiveTranscriptInput['scrollRef'];
  transcriptFollow: LiveTranscriptInput['follow'];
  /** Leads from the summary to what was said. */
  onJumpToSegment: (segmentId: string) => void;
  /** Asks the assistant about a line. */
  onAskAI?: (line: LiveTranscriptSegment) => void;
  audioDropped?: boolean;
  summaryAction?: ReactNode;
  /** In which the reader begins; empty for the original. */
  firstLanguage?: string;
  onLanguageChange?: (language: string) => void;
}

/** What is said in a session and its summary, both in the language that the reader chooses. */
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
  // A language that has gone for a while is still the one that was chosen.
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
