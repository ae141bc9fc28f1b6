import {
  type KeyboardEvent,
  type LiHTMLAttributes,
  type MouseEvent,
  type ReactNode,
  useRef,
  useState,
} from 'react';
import { isJapanese } from '#i18n/hanFonts.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { appRoutes } from '#routing/paths.ts';
import { cn } from '#ui/base/cn.ts';
import { DeleteIconButton } from '#ui/form/DeleteIconButton.tsx';
import { RowHit } from '#ui/list/RowHit.tsx';
import { MomentTypeIcon } from '../../display/MomentTypeIcon.tsx';
import { useMomentDisplay } from '../../display/useMomentDisplay.ts';
import {
  type RowSelection,
  TimelineSelectionCheckbox,
} from '../selection/TimelineSelectionCheckbox.tsx';
import { MomentRowMenu, type RowMenuItem } from './MomentRowMenu.tsx';
import { MomentStatusChip } from './MomentStatusChip.tsx';
import './momentRow.css';

/** The moment of a row, and how the row shows it. */
interface RowMoment {
  moment: Moment;
  title: string;
  time?: ReactNode;
  meta?: ReactNode;
  /** Whether to show only the title, for a long list. */
  titleOnly?: boolean;
  selected?: boolean;
}

interface OpeningRowProps extends RowMoment {
  onOpen: () => void;
  /** Undefined if the moment must not be deleted. */
  onDelete?: () => void;
  extra?: ReactNode;
  menuItems?: RowMenuItem[];
}

interface MomentRowProps extends OpeningRowProps {
  /** Set while the user is selecting several moments. */
  selection?: RowSelection;
}

/** The element of a row, with the attributes that the stylesheet needs. */
function RowFrame({
  row: { moment, selected, titleOnly },
  ...attributes
}: { row: RowMoment } & LiHTMLAttributes<HTMLLIElement>) {
  const { status } = useMomentDisplay(moment);
  return (
    <li
      className="vl-u2-moment"
      data-type={moment.type}
      data-status={status}
      data-moment-id={moment.id}
      data-selected={selected || undefined}
      data-title-only={titleOnly || undefined}
      {...attributes}
    />
  );
}

/** The texts of a row. `note` is a warning below the title. */
function RowText({
  row: { moment, title, time, meta, titleOnly },
  note,
}: {
  row: RowMoment;
  note?: string;
}) {
  const display = useMomentDisplay(moment);
  const { live } = display;
  const preview = titleOnly ? '' : display.preview;
  const showsIcon = !titleOnly && (live || moment.type !== 'conversation');
  return (
    <>
      {!titleOnly && time}
      <span className={cn('grid min-w-0 flex-1', isJapanese(title + preview) && 'vl-japanese')}>
        <span className="vl-u2-moment__title">
          {showsIcon && <MomentTypeIcon moment={moment} live={live} />}
          <span className="truncate">{title}</span>
        </span>
        {preview && <span className="truncate text-xs text-muted">{preview}</span>}
        {note && <span className="truncate text-xs text-warn">{note}</span>}
      </span>
      {!titleOnly && meta}
    </>
  );
}

/** A row that the user can tick. */
function ChoiceRow({ selection, ...row }: RowMoment & { selection: RowSelection }) {
  const { t } = useTranslation();
  const { title } = row;
  const { checked, disabled, protected: isProtected, onToggle } = selection;
  return (
    <RowFrame row={row} data-batch-selecting data-batch-selected={checked || undefined}>
      <TimelineSelectionCheckbox title={title} selection={selection} />
      <RowHit
        data-tooltip={title}
        className="vl-u2-moment__hit"
        disabled={disabled}
        aria-pressed={checked}
        onOpen={onToggle}
      >
        <RowText
          row={row}
          note={isProtected ? t('timelineSelection.recordingActive') : undefined}
        />
      </RowHit>
    </RowFrame>
  );
}

/** A row that opens its moment, with a menu or buttons for other actions. */
function OpeningRow({ onOpen, onDelete, extra, menuItems = [], ...row }: OpeningRowProps) {
  const { moment, title, titleOnly, selected } = row;
  const rowHit = useRef<HTMLElement>(null);
  const [menuOpen, setMenuOpen] = useState(false);
  const hasMenu = menuItems.length > 0;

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
    <RowFrame row={row} data-menu-open={menuOpen || undefined}>
      <RowHit
        ref={(element) => {
          rowHit.current = element;
        }}
        data-tooltip={title}
        className="vl-u2-moment__hit"
        aria-current={selected || undefined}
        aria-keyshortcuts={onDelete && (hasMenu ? 'Delete Shift+F10' : 'Delete')}
        to={appRoutes.moment(moment.id)}
        onOpen={onOpen}
        onKeyDown={onDelete && handleKey}
        onContextMenu={hasMenu ? openMenuInstead : undefined}
      >
        <RowText row={row} />
      </RowHit>
      <MomentStatusChip moment={moment} compact={titleOnly} />
      {hasMenu ? (
        <span className="vl-u2-moment__actions">
          <MomentRowMenu
            title={title}
            items={menuItems}
            open={menuOpen}
            onOpenChange={setMenuOpen}
            rowHit={rowHit}
          />
        </span>
      ) : (
        (extra || onDelete) && (
          <span className="vl-u2-moment__actions">
            {extra}
            {onDelete && <DeleteIconButton tabIndex={-1} onClick={onDelete} />}
          </span>
        )
      )}
    </RowFrame>
  );
}

/** Shows a moment in a list. While the user is selecting moments, a press selects the moment instead of opening it. */
export const MomentRow = ({ selection, ...row }: MomentRowProps) =>
  selection ? <ChoiceRow {...row} selection={selection} /> : <OpeningRow {...row} />;
