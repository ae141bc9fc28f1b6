/*
 * Renders a collapsible list of the speakers found in the transcript, each with a tinted avatar,
 * and optionally a button that leads to the speaker review. The `open` state drives the
 * `<details>` element, and its toggle event writes the browser's own changes back to that state. A
 * press outside, the Escape key and the review button close the panel through the same state.
 */
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { EditableTranscript } from '#models/transcripts/editableTranscript.ts';
import { Button } from '#ui/base/Button.tsx';
import { cn } from '#ui/base/cn.ts';
import { useToneClass } from '#ui/environment/personTones.ts';
import { useAnchoredPopover } from '#ui/geometry/useAnchoredPopover.ts';
import { UsersIcon } from '#ui/icons/icons.ts';
import { DisclosureIcon } from '#ui/motion/DisclosureIcon.tsx';
import { AvatarGlyph } from '#ui/status/AvatarGlyph.tsx';
import { transcriptSpeakers } from './speakerLabels.ts';

interface TranscriptSpeakerDirectoryProps {
  editable: EditableTranscript;
  /** Number of speakers without a name. */
  reviewPending?: number;
  /** Whether the speaker review is open. */
  reviewActive?: boolean;
  /**
   * Without this callback the review button is left out, and `reviewPending` and `reviewActive`
   * have no effect.
   */
  onReviewClick?: () => void;
}

/** Lists the speakers of a transcript, with a button that opens the speaker review to name them. */
export function TranscriptSpeakerDirectory({
  editable,
  reviewPending = 0,
  reviewActive = false,
  onReviewClick,
}: TranscriptSpeakerDirectoryProps) {
  const { t } = useTranslation();
  const [open, setOpen] = useState(false);
  const { anchorRef, panelRef } = useAnchoredPopover<HTMLDetailsElement>(open, 6);
  const summary = useRef<HTMLElement>(null);
  const speakers = transcriptSpeakers(editable);
  // Colours are looked up by name, while the list items are keyed by `key`, so two speakers with
  // the same name share a colour but stay separate items.
  const toneOf = useToneClass(speakers.map(({ name }) => name));

  // The document listener exists only while the panel is open. A press on the summary counts as
  // inside, because otherwise this would close the panel and the click that follows would toggle
  // it open again.
  useEffect(() => {
    if (!open) return undefined;
    const closeOutside = ({ target }: Event) => {
      if (!anchorRef.current?.contains(target as Node)) setOpen(false);
    };
    document.addEventListener('pointerdown', closeOutside);
    return () => document.removeEventListener('pointerdown', closeOutside);
  }, [open, anchorRef]);

  // This return has to stay below the hooks, so that their order is the same when the first
  // speaker appears later.
  if (speakers.length === 0) return null;
  const label = `${t('detail.speakers')} ${speakers.length}`;
  function closeByEscape(event: KeyboardEvent) {
    // While the panel is closed, Escape passes through to handlers further up.
    if (event.key !== 'Escape' || !open) return;
    event.stopPropagation();
    setOpen(false);
    // The focus may be on the review button, which disappears with the panel, so it moves to the
    // summary, which stays visible.
    summary.current!.focus();
  }
  return (
    // oxlint-disable-next-line jsx-a11y/no-noninteractive-element-interactions -- Escape closes it from wherever the focus is
    <details
      ref={anchorRef}
      open={open}
      className="relative"
      onToggle={(event) => setOpen(event.currentTarget.open)}
      onKeyDown={closeByEscape}
    >
      <summary ref={summary} aria-label={label} className="vl-menu-row cursor-pointer list-none">
        <UsersIcon size={16} />
        {label}
        <DisclosureIcon open={open} className="ml-auto" />
      </summary>
      <div ref={panelRef} className="vl-transcript-speaker-directory">
        <ul className="grid gap-1">
          {speakers.map(({ key, name }) => (
            <li key={key} data-transcript-speaker={key} className="flex items-center gap-2 py-1">
              <span
                aria-hidden
                className={cn('vl-avatar vl-avatar--tinted size-6 text-xs', toneOf(name))}
              >
                <AvatarGlyph name={name} size={14} />
              </span>
              <span className="truncate">{name}</span>
            </li>
          ))}
        </ul>
        {onReviewClick && (
          <Button
            size="sm"
            variant={reviewPending > 0 ? 'primary' : 'secondary'}
            className="mt-2 w-full"
            aria-pressed={reviewActive}
            onClick={() => {
              setOpen(false);
              onReviewClick();
            }}
          >
            {t('speakerReview.editNameVoiceprint')}
          </Button>
        )}
      </div>
    </details>
  );
}
