/*
 * Renders the palette's results as a listbox, with a status message above it when no real match is
 * there. The flat list is cut into runs of the same group, and each run gets a heading and its
 * options. The list holds no state: pointing at an option or clicking it is reported to the
 * parent, which decides what is active and what runs. The ids come from the parent as well,
 * because its text field refers to the active option by id.
 */
import { formatShortcut } from '#features/assistant/chat/shortcuts.ts';
import { useTranslation } from '#i18n/texts.ts';
import {
  CalendarIcon,
  CornerDownLeftIcon,
  FolderIcon,
  type IconComponent,
  MessageSquareIcon,
  MessageSquarePlusIcon,
  SquareArrowOutUpRightIcon,
  ZapIcon,
} from '#ui/icons/icons.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import type { PaletteItem } from './paletteItem.ts';
import type { usePaletteMomentSearch } from './usePaletteMomentSearch.ts';

const groupIcons: Record<PaletteItem['group'], IconComponent> = {
  threads: MessageSquareIcon,
  projects: FolderIcon,
  meetings: CalendarIcon,
  commands: ZapIcon,
  navigation: SquareArrowOutUpRightIcon,
  ask: MessageSquarePlusIcon,
};

interface PaletteOptionProps {
  id: string;
  item: PaletteItem;
  active: boolean;
  onPoint: () => void;
  onRun: () => void;
}

function PaletteOption({ id, item, active, onPoint, onRun }: PaletteOptionProps) {
  const { group, title, subtitle, shortcut } = item;
  // An item's own icon takes precedence over that of its group.
  const Icon = item.icon ?? groupIcons[group];
  return (
    <button
      type="button"
      id={id}
      role="option"
      tabIndex={-1}
      aria-selected={active}
      className="flex min-h-9 w-full scroll-my-8 items-center gap-3 rounded-md px-2.5 py-1.5 text-start aria-selected:bg-surface pointer-coarse:min-h-11"
      onPointerMove={onPoint}
      onClick={onRun}
    >
      <Icon size={16} strokeWidth={1.8} className="shrink-0 text-muted" />
      {/* On a phone, the subtitle is below the title, because there is little room beside it. */}
      <span className="flex min-w-0 flex-1 items-baseline gap-2 max-sm:flex-col max-sm:items-stretch max-sm:gap-0">
        <span className={group === 'ask' ? 'line-clamp-2 wrap-anywhere' : 'truncate'}>{title}</span>
        {subtitle && (
          <span className="min-w-18 flex-1 truncate text-xs text-faint">{subtitle}</span>
        )}
      </span>
      {shortcut && (
        <kbd className="shrink-0 rounded-sm border border-line px-1.5 font-sans text-xs text-muted pointer-coarse:hidden">
          {formatShortcut(shortcut)}
        </kbd>
      )}
      {active && !shortcut && (
        <CornerDownLeftIcon size={14} className="shrink-0 text-faint pointer-coarse:hidden" />
      )}
    </button>
  );
}

type Search = ReturnType<typeof usePaletteMomentSearch>;

/** Shows that nothing matches the query, or that the search is still running or has failed. */
function NothingFound({ search: { value, error, reload } }: { search: Search }) {
  const { t } = useTranslation();
  const look = 'px-2.5 pt-1 pb-2';
  // The error comes first, so that a failed search offers a retry instead of a loading text.
  // Without an error, a missing value means that the search hasn't finished. An empty array is
  // truthy, so a finished search without matches shows the text for an empty result.
  if (error !== undefined)
    return <ErrorNotice className={look} message={t('common.loadFailed')} onRetry={reload} />;
  return (
    <output className={`block text-muted ${look}`}>
      {t(value ? 'ui2.shell.palette.empty' : 'common.loading')}
    </output>
  );
}

/** Splits the list wherever the group changes. */
function splitByGroup(items: PaletteItem[]): PaletteItem[][] {
  // Keeps the order of the items and doesn't merge runs that are apart. Meetings, commands,
  // meetings gives three runs, so moments that the service finds later get their own section at
  // the end instead of moving the results above.
  const runs: PaletteItem[][] = [];
  for (const item of items) {
    const run = runs.at(-1);
    // For the first item there is no run yet. The comparison is then with undefined, which is no
    // group, so a new run starts.
    if (run?.[0]!.group === item.group) run.push(item);
    else runs.push([item]);
  }
  return runs;
}

interface PaletteListProps {
  id: string;
  results: PaletteItem[];
  /** Whether the threads are the most recent ones instead of search results. */
  recent: boolean;
  search: Search;
  /** The selected item. Undefined if there are no results yet. */
  active?: PaletteItem;
  optionId: (item: PaletteItem) => string;
  onPoint: (item: PaletteItem) => void;
  onRun: (item: PaletteItem) => void;
}

/** Shows the results, with a heading for each group. */
export function PaletteList(props: PaletteListProps) {
  const { id, results, recent, search, active, optionId, onPoint, onRun } = props;
  const { t } = useTranslation();
  // The "ask" item is offered only when nothing else fits, so the message stays above it and
  // explains why it is there. With no item at all, the message usually says that the search is
  // running.
  return (
    <div className="min-h-0 flex-1 overflow-y-auto overscroll-contain p-2">
      {(!active || active.group === 'ask') && <NothingFound search={search} />}
      <div id={id} role="listbox" aria-label={t('ui2.shell.palette.label')}>
        {splitByGroup(results).map((items) => {
          // A run has at least one item. The id of its first item serves as the key, because the
          // same group can occur in two runs and its name wouldn't be unique.
          const { group, id: firstId } = items[0]!;
          // Without a query, the threads are simply the latest ones, so their heading says
          // "recent". The "ask" item gets no heading.
          const name = recent && group === 'threads' ? 'recent' : group;
          const heading = name === 'ask' ? undefined : t(`ui2.shell.palette.groups.${name}`);
          return (
            <div key={firstId} role="group" aria-label={heading}>
              {heading && (
                <div className="px-2.5 pt-2 pb-1 text-xs font-medium text-faint" aria-hidden>
                  {heading}
                </div>
              )}
              {items.map((item) => (
                <PaletteOption
                  key={item.id}
                  id={optionId(item)}
                  item={item}
                  active={item === active}
                  onPoint={() => onPoint(item)}
                  onRun={() => onRun(item)}
                />
              ))}
            </div>
          );
        })}
      </div>
    </div>
  );
}
