/*
 * Shows an attached meeting as a chip with two buttons: its title opens the meeting, and the cross
 * removes it. The chip holds no state, so the parent has to act on both callbacks.
 */
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { AudioLinesIcon, XIcon } from '#ui/icons/icons.ts';

interface WorkspaceMeetingChipProps {
  title: string;
  /**
   * Follows the title after a dot. Without a status, or with an empty one, the dot is left out
   * too.
   */
  status?: string;
  /**
   * Blocks only the removal. The meeting can still be opened.
   */
  disabled: boolean;
  onOpen: () => void;
  onRemove: () => void;
}

/** Shows the meeting that is attached to a thread. */
export function WorkspaceMeetingChip({
  title,
  status,
  disabled,
  onOpen,
  onRemove,
}: WorkspaceMeetingChipProps) {
  const { t } = useTranslation();
  return (
    <span className="vl-chat-reference max-w-[min(100%,22rem)]">
      <AudioLinesIcon size={13} className="shrink-0 text-accent" />
      <IconButton
        className="vl-reach flex min-w-0 shrink transition-colors hover:text-ink"
        tooltip={title}
        aria-label={t('ui2.shell.meeting.preview', { name: title })}
        onClick={onOpen}
      >
        <span className="truncate text-ink">{title}</span>
        {status && <span className="shrink-0 whitespace-pre"> · {status}</span>}
      </IconButton>
      <IconButton
        className="vl-reach -mr-1 rounded-full p-0.5 transition-colors hover:text-ink"
        tooltip={false}
        aria-label={t('ui2.threadView.composer.remove', { name: title })}
        disabled={disabled}
        onClick={onRemove}
      >
        <XIcon size={13} />
      </IconButton>
    </span>
  );
}
