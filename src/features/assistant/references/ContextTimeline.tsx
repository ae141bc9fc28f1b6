/*
 * Draws an excerpt of a conversation as a list of speech bubbles. The timeline hands the names of
 * all speakers to a provider around the list, then renders each line with its avatar, speaker,
 * time and text. A line that follows a gap is preceded by dots, which screen readers skip. All
 * data comes in through the properties, and nothing here keeps state.
 */
import { formatClock } from '#i18n/formatClock.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { BrandMark } from '#ui/brand/BrandMark.tsx';
import { PersonToneProvider } from '#ui/environment/PersonToneProvider.tsx';
import { speakerLabel } from '#ui/environment/speakerLabel.ts';
import { FileTextIcon, ImageIcon } from '#ui/icons/icons.ts';
import { Avatar } from '#ui/status/Avatar.tsx';
import type { ContextLine } from './sourceContext.ts';

interface ContextTimelineProps {
  /**
   * Shown in the given order. The ids serve as React keys, so they must be unique within the list.
   */
  lines: ContextLine[];
  /** The avatar of the user. */
  avatarUrl?: string;
}

/** Shows a part of a conversation, with the cited lines highlighted. */
export const ContextTimeline = ({ lines, avatarUrl }: ContextTimelineProps) => (
  <PersonToneProvider names={lines.map(({ speaker }) => speaker)}>
    <ol className="flex flex-col gap-4">
      {lines.map((line) => (
        <li key={line.id} className="flex flex-col gap-4">
          {line.gapBefore && (
            <span
              aria-hidden
              className="self-center text-lg leading-none tracking-widest text-faint"
            >
              ···
            </span>
          )}
          <Line line={line} avatarUrl={avatarUrl} />
        </li>
      ))}
    </ol>
  </PersonToneProvider>
);

function Line({ line, avatarUrl }: { line: ContextLine; avatarUrl?: string }) {
  // The start is compared with undefined because 0 is a valid time that must be shown.
  // Milliseconds become seconds before formatting: 65000 is passed on as 65.
  const { side, speaker, text, attachment, startMs, evidence } = line;
  const { t } = useTranslation();
  // Reversing the row moves the avatar to the right edge, and the bubble is aligned to the same
  // side.
  const isRight = side === 'right';
  // Anything but an image gets the file icon. A line without an attachment also gets one assigned
  // here, but it isn't rendered.
  const AttachmentIcon = attachment === 'image' ? ImageIcon : FileTextIcon;
  return (
    <div className={cn('flex gap-2.5', isRight && 'flex-row-reverse')}>
      <ContextAvatar line={line} avatarUrl={avatarUrl} />
      <div className={cn('flex min-w-0 flex-col gap-1', isRight && 'items-end')}>
        <span className="text-xs text-muted">
          {evidence && <span className="sr-only">{t('ui2.threadView.review.cited')}: </span>}
          {speakerLabel(speaker)}
          {startMs !== undefined && (
            <span className="ml-2 text-faint tabular-nums">{formatClock(startMs / 1000)}</span>
          )}
        </span>
        <p
          className={cn(
            'flex max-w-[34rem] gap-2 rounded-lg px-3.5 py-2 whitespace-pre-wrap wrap-anywhere',
            evidence ? 'bg-accent-soft' : 'bg-surface text-muted',
          )}
        >
          {attachment && <AttachmentIcon size={15} className="mt-0.5 shrink-0" />}
          <span className="min-w-0">{text}</span>
        </p>
      </div>
    </div>
  );
}

function ContextAvatar({
  line: { actor, speaker },
  avatarUrl,
}: {
  line: ContextLine;
  avatarUrl?: string;
}) {
  // The actor decides about the picture, not the side. The assistant gets the brand mark, and the
  // avatar address goes only to lines of the user, so that other speakers don't appear with the
  // user's picture.
  if (actor === 'assistant') return <BrandMark size={32} className="shrink-0" />;
  return (
    <Avatar
      name={speaker}
      src={actor === 'user' ? avatarUrl : undefined}
      size={32}
      className="shrink-0"
    />
  );
}
