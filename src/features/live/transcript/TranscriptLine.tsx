import type { ReactNode } from 'react';
import { cn } from '#ui/base/cn.ts';
import { PencilIcon } from '#ui/icons/icons.ts';

export interface TranscriptLineProps {
  segmentId?: string;
  /** Absent when nobody knows who speaks. */
  speaker?: string;
  toneClass?: string;
  time?: { label: string; dateTime: string };
  avatar?: ReactNode;
  badge?: ReactNode;
  /** The speaker of the line before goes on. */
  continued?: boolean;
  /** It is still spoken. */
  partial?: boolean;
  caret?: boolean;
  /** Of a translation. */
  lang?: string;
  onEditSpeaker?: () => void;
  editSpeakerLabel?: string;
  editSpeakerTitle?: string;
  action?: ReactNode;
  children: ReactNode;
}

function Speaker({
  speaker,
  toneClass,
  onEditSpeaker,
  editSpeakerLabel,
  editSpeakerTitle,
}: TranscriptLineProps) {
  const look = cn('min-w-0 truncate text-sm font-semibold', toneClass);
  if (!onEditSpeaker) return <span className={look}>{speaker}</span>;
  return (
    <button
      type="button"
      className={cn(look, 'vl-reach group/speaker flex items-center gap-1.5 rounded-sm')}
      aria-label={editSpeakerLabel}
      title={editSpeakerTitle}
      onClick={onEditSpeaker}
    >
      <span className="truncate group-hover/speaker:underline">{speaker}</span>
      <PencilIcon
        size={12}
        className="shrink-0 opacity-40 transition-opacity group-hover/speaker:opacity-100"
      />
    </button>
  );
}

/** One thing that somebody said. */
export function TranscriptLine(line: TranscriptLineProps) {
  const { segmentId, speaker, toneClass, time, avatar, badge, continued, partial } = line;
  const { caret, lang, action, children } = line;
  return (
    <li
      data-segment-id={segmentId}
      data-continued={continued || undefined}
      data-partial={partial || undefined}
      data-plain={!speaker || undefined}
      className="mt-4 rounded-md first:mt-0 data-continued:mt-1.5 data-plain:mt-2"
    >
      {speaker && !continued && (
        <div className="mb-0.5 flex items-center gap-2">
          {avatar && (
            <span
              aria-hidden
              className={cn('vl-avatar vl-avatar--tinted size-6 text-xs', toneClass)}
            >
              {avatar}
            </span>
          )}
          <Speaker {...line} />
          {badge}
          {time && (
            <time dateTime={time.dateTime} className="ml-auto text-xs text-faint tabular-nums">
              {time.label}
            </time>
          )}
        </div>
      )}
      <div className="flex items-start gap-2">
        <p lang={lang} className={cn('min-w-0 flex-1 wrap-anywhere', partial && 'text-muted')}>
          {children}
          {caret && (
            <span
              aria-hidden
              className="ml-0.5 inline-block h-[1em] w-0.5 translate-y-0.5 rounded-full bg-accent motion-safe:animate-pulse"
            />
          )}
        </p>
        {action}
      </div>
    </li>
  );
}
