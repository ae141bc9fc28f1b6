/*
 * Lays out the visible part of the transcript as a list, with buttons to move through the rest.
 * The finished and spoken lines arrive as ready elements; the transcript supplies the range, the
 * names for the speaker tones and the button handlers. At the live end, the spoken line and the
 * footer are shown; elsewhere, buttons to later lines take their place.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { ChevronDownIcon, ChevronsDownIcon, ChevronUpIcon } from '#ui/icons/icons.ts';
import type { LiveTranscript } from './useLiveTranscript.ts';

interface TranscriptListProps {
  transcript: LiveTranscript;
  /**
   * Removes the live region from the list, so new lines aren't announced.
   */
  heardHere?: boolean;
  finished: ReactNode;
  /** The line that is still being spoken. */
  spoken: ReactNode;
  /** Shown below the newest line. */
  footer?: ReactNode;
}

/** Shows a part of the transcript, with buttons for earlier and later lines. */
export function TranscriptList({
  transcript,
  heardHere,
  finished,
  spoken,
  footer,
}: TranscriptListProps) {
  const { t } = useTranslation();
  const { range, showingLiveTail } = transcript;
  return (
    <PersonToneProvider names={transcript.toneRoster}>
      {range.start > 0 && (
        <div className="mb-3 flex justify-center">
          <Button variant="ghost" size="sm" onClick={transcript.showPrevious}>
            <ChevronUpIcon size={14} />
            {t('record.transcriptEarlier')}
          </Button>
        </div>
      )}
      <ol aria-live={heardHere ? undefined : 'polite'}>
        {finished}
        {showingLiveTail && spoken}
      </ol>
      {showingLiveTail ? (
        footer
      ) : (
        <div className="mt-3 flex justify-center gap-1">
          {range.end < transcript.loadedCount && (
            <Button variant="ghost" size="sm" onClick={transcript.showNext}>
              <ChevronDownIcon size={14} />
              {t('record.transcriptNewer')}
            </Button>
          )}
          <Button variant="ghost" size="sm" onClick={transcript.showLatest}>
            <ChevronsDownIcon size={14} />
            {t('record.transcriptLatest')}
          </Button>
        </div>
      )}
    </PersonToneProvider>
  );
}
