import { type KeyboardEvent, type MouseEvent, type ReactNode, useRef, useState } from 'react';
import { isJapanese } from '#i18n/hanFonts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { cn } from '#ui/base/cn.ts';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { RowHit } from '#ui/list/RowHit.tsx';
import { MomentTypeIcon } from '../../display/MomentTypeIcon.tsx';
import { useMomentDisplay } from '../../display/useMomentDisplay.ts';
import type { Moment } from '#models/moments/moment.ts';
import { MomentRowMenu, type RowMenuItem } from './MomentRowMenu.tsx';
import { MomentStatusChip } from './MomentStatusChip.tsx';
import {
  type RowSelection,
  TimelineSelectionCheckbox,
} from '../selection/TimelineSelectionCheckbox.tsx';
import './momentRow.css';

interface MomentRowProps {
  moment: Moment;
  title: string;
  time?: ReactNode;
  meta?: ReactNode;
  /** Whether to show only the title, for a long list. */
  titleOnly?: boolean;
  selected?: boolean;
  onOpen: () => void;
  /** Undefined if the moment must not be deleted. */
  onDelete?: () => void;
  extra?: ReactNode;
  menuItems?: RowMenuItem[];
  /** Set while the user is selecting several moments. */
  selection?: RowSelection;
}

export function MomentRow({
  moment,
  title,
  time,
  meta,
  titleOnly = false,
  selected = false,
  onOpen,
  onDelete,
  extra,
  menuItems = [],
  selection,
}: MomentRowProps) {
  const { t } = useTranslation();
  const display = useMomentDisplay(moment);
  const { status, live } = display;
  const preview = titleOnly ? '' : display.preview;
  const rowHit = useRef<HTMLElement>(null);
  const [menuOpen, setMenuOpen] = useState(false);
  const hasMenu = !selection && menuItems.length > 0;
  const takesKeys = !selection && onDelete !== undefined;
  const showsIcon = !titleOnly && (live || moment.type !== 'conversation');

  function handleKey(event: KeyboardEvent) {
    const { key, metaKey, shiftKey } = event;
    const opensMenu = hasMenu && (key === 'ContextMenu' || (key === 'F10' && shiftKey));
    const deletes = key === 'Delete' || (key === 'Backspace' && metaKey);
    if (!opensMenu && !deletes) return;
    event.preventDefault();
    if (opensMenu) setMenuOpen(true);
    else onDelete?.();
  }

  /** Opens the menu of the row in place of the browser's context menu. */
  function openMenuInstead(event: MouseEvent) {
    event.preventDefault();
    setMenuOpen(true);
  }

  return (
    <li
      className="vl-u2-moment"
      data-type={moment.type}
      data-status={status}
      data-moment-id={moment.id}
      data-selected={selected || undefined}
      data-title-only={titleOnly || undefined}
      data-batch-selecting={selection !== undefined || undefined}
      data-batch-selected={selection?.checked || undefined}
      data-menu-open={menuOpen || undefined}
    >
      {selection && <TimelineSelectionCheckbox title={title} selection={selection} />}
      <RowHit
        ref={(element) => {
          rowHit.current = element;
        }}
        data-tooltip={title}
        className="vl-u2-moment__hit"
        disabled={selection?.disabled}
        aria-pressed={selection?.checked}
        aria-current={(!selection && selected) || undefined}
        aria-keyshortcuts={takesKeys ? (hasMenu ? 'Delete Shift+F10' : 'Delete') : undefined}
        to={selection ? undefined : appRoutes.moment(moment.id)}
        onOpen={selection ? selection.onToggle : onOpen}
        onKeyDown={takesKeys ? handleKey : undefined}
        onContextMenu={hasMenu ? openMenuInstead : undefined}
      >
        {!titleOnly && time}
        <span className={cn('vl-u2-moment__text', isJapanese(title + preview) && 'vl-japanese')}>
          <span className="vl-u2-moment__title">
            {showsIcon && <MomentTypeIcon moment={moment} live={live} />}
            <span className="truncate">{title}</span>
          </span>
          {preview && <span className="vl-u2-moment__preview">{preview}</span>}
          {selection?.protected && (
            <span className="vl-u2-moment__note">{t('timelineSelection.recordingActive')}</span>
          )}
        </span>
        {!titleOnly && meta}
      </RowHit>
      {!selection && <MomentStatusChip moment={moment} compact={titleOnly} />}
      {hasMenu && (
        <span className="vl-u2-moment__actions">
          <MomentRowMenu
            title={title}
            items={menuItems}
            open={menuOpen}
            onOpenChange={setMenuOpen}
            rowHit={rowHit}
          />
        </span>
      )}
      {!hasMenu && !selection && (extra || onDelete) && (
        <span className="vl-u2-moment__actions">
          {extra}
          {onDelete && <DeleteIconButton tabIndex={-1} onClick={onDelete} />}
        </span>
      )}
    </li>
  );
}
