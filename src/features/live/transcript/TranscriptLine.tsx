import type { ReactNode } from 'react';
import { SpeakerSubjectBadge } from '#features/speakers/SpeakerSubjectBadge.tsx';
import { isJapanese } from '#i18n/hanFonts.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { LiveTranscriptSegment } from '#models/transcripts/liveTranscriptSegment.ts';
import { cn } from '#ui/base/cn.ts';
import { PencilIcon } from '#ui/icons/icons.ts';
import { lineTime } from './lineTime.ts';
import { toneNameOf } from './speakerKeys.ts';
import { useLiveTranscriptLine } from './useLiveTranscriptLine.ts';

interface SpeakerProps {
  name: string;
  toneClass: string;
  /** Lets the user name the speaker. Undefined if that isn't possible. */
  onEdit?: () => void;
}

function Speaker({ name, toneClass, onEdit }: SpeakerProps) {
  const { t } = useTranslation();
  const look = cn('min-w-0 truncate text-sm font-semibold', toneClass);
  if (!onEdit) return <span className={look}>{name}</span>;
  return (
    <button
      type="button"
      className={cn(look, 'vl-reach group/speaker flex items-center gap-1.5 rounded-sm')}
      aria-label={t('speakerCorrection.editName', { name })}
      data-tooltip={t('speakerCorrection.title')}
      onClick={onEdit}
    >
      <span className="truncate group-hover/speaker:underline">{name}</span>
      <PencilIcon size={12} className="shrink-0 opacity-40 group-hover/speaker:opacity-100" />
    </button>
  );
}

interface TranscriptLineProps {
  line: LiveTranscriptSegment;
  /** The language in which the line is shown. Empty for the original. */
  language: string;
  /** Whether the recording is running. */
  live: boolean;
  /** Set if the speaker of the previous line continues. */
  continued?: boolean;
  action?: ReactNode;
}

/** Shows a line of the transcript. If a language is chosen, a line without that translation is hidden. */
export function TranscriptLine({
  line,
  language,
  live,
  continued = false,
  action,
}: TranscriptLineProps) {
  const { speaker, toneClass, translation, hidden, editable, edit } = useLiveTranscriptLine(line, {
    language,
  });
  if (hidden) return null;
  const { partial } = line;
  const tone = toneClass(toneNameOf(line));
  const time = lineTime(line.start_ms);
  return (
    <li
      data-segment-id={line.segment_id}
      data-continued={continued || undefined}
      data-partial={partial || undefined}
      data-plain={!speaker || undefined}
      // Screen readers read a line once when it is finished, not again with every word.
      aria-live={partial ? 'off' : undefined}
      // With CSS containment, the browser needn't compute the layout of all lines when the oldest line is removed.
      className="[overflow-clip-margin:1rem] supports-[overflow-clip-margin:1rem]:[contain:layout_paint] mt-4 rounded-md first:mt-0 data-continued:mt-1.5 data-plain:mt-2"
    >
      {speaker && !continued && (
        <div className="mb-0.5 flex items-center gap-2">
          <Speaker
            name={speaker}
            toneClass={tone}
            onEdit={editable ? () => edit?.(line) : undefined}
          />
          <SpeakerSubjectBadge subject={line.speaker_subject} />
          {time && (
            <time dateTime={time.dateTime} className="ml-auto text-xs text-faint tabular-nums">
              {time.label}
            </time>
          )}
        </div>
      )}
      <div className="flex items-start gap-2">
        <p
          lang={translation && language}
          className={cn(
            'min-w-0 flex-1 wrap-anywhere',
            partial && 'text-muted',
            isJapanese(translation ?? line.text) && 'vl-japanese',
          )}
        >
          {translation ?? line.text}
          {partial && live && !language && (
            <span
              aria-hidden
              className="ml-0.5 inline-block h-[1em] w-0.5 translate-y-0.5 rounded-full bg-accent"
            />
          )}
        </p>
        {action}
      </div>
    </li>
  );
}
