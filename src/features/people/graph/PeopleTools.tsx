/*
 * Renders three controls: a menu for the kind of relation, a popover with the search field, and a
 * menu for the view. The kind, the query and the view belong to the caller: they come in as props,
 * and each change goes out through `onType`, `onQuery` or `onView`. Only whether the search is
 * open is kept here, so closing it leaves the query in place.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Popover } from '#ui/base/Popover.tsx';
import { DropdownMenu } from '#ui/common/DropdownMenu.tsx';
import { ChevronDownIcon, ListIcon, SearchIcon, WaypointsIcon, XIcon } from '#ui/icons/icons.ts';

/**
 * These values are also the values of the radio items in the view menu. The cast in its
 * `onValueChange` relies on that, so a new view needs an item with the same value.
 */
export type PeopleView = 'graph' | 'list';

interface PeopleToolsProps {
  /**
   * One entry for each kind, in the order of the menu. The kinds also serve as keys there, so they
   * must be unique.
   */
  counts: readonly [type: string, count: number][];
  /** The number of people, including the user. */
  total: string;
  /** Whether there are more people that haven't been loaded. */
  hasMore: boolean;
  /**
   * An empty string selects all kinds. Any other value must occur in `counts`, unless `hasMore` is
   * set, because `labelOf` looks up its number.
   */
  type: string;
  onType: (type: string) => void;
  query: string;
  /**
   * Called on each change of the field, not just when the form is submitted.
   */
  onQuery: (query: string) => void;
  view: PeopleView;
  onView: (view: PeopleView) => void;
}

/** Lets the user filter and search the people, and switch between graph and list. */
export function PeopleTools({
  counts,
  total,
  hasMore,
  type,
  onType,
  query,
  onQuery,
  view,
  onView,
}: PeopleToolsProps) {
  const { t } = useTranslation();
  // While the popover is closed, the variant of its button still shows whether a query is set.
  const [searching, setSearching] = useState(false);
  // Labels both the button and the items of the menu. The empty kind is handled first, because it
  // has no entry in `counts`. A kind `friend` with 4 people becomes `friend · 4`, or just `friend`
  // while `hasMore` is set.
  function labelOf(each: string): string {
    if (!each) return `${t('profilePeople.all')} · ${total}`;
    return hasMore ? each : `${each} · ${counts.find(([name]) => name === each)![1]}`;
  }
  // The icon stands for the current view, not for the one to which the user can switch.
  const ViewIcon = view === 'graph' ? WaypointsIcon : ListIcon;

  return (
    <div className="vl-people__tools">
      <DropdownMenu.Root modal={false}>
        <DropdownMenu.Trigger>
          <Button variant="ghost" size="sm" aria-label={t('profilePeople.filter')}>
            <span className="truncate">{labelOf(type)}</span>
            <ChevronDownIcon size={14} />
          </Button>
        </DropdownMenu.Trigger>
        <DropdownMenu.Content align="end">
          <DropdownMenu.RadioGroup value={type} onValueChange={onType}>
            {['', ...counts.map(([each]) => each)].map((each) => (
              <DropdownMenu.RadioItem key={each} value={each} mark="check">
                {labelOf(each)}
              </DropdownMenu.RadioItem>
            ))}
          </DropdownMenu.RadioGroup>
        </DropdownMenu.Content>
      </DropdownMenu.Root>

      <Popover.Root open={searching} onOpenChange={setSearching}>
        <Popover.Trigger asChild>
          <Button
            variant={query ? 'secondary' : 'ghost'}
            size="icon-sm"
            tooltip
            aria-label={t('profilePeople.search')}
          >
            <SearchIcon size={16} />
          </Button>
        </Popover.Trigger>
        <Popover.Content align="end" aria-label={t('profilePeople.search')} className="w-72 p-2">
          <form
            className="flex items-center gap-1"
            onSubmit={(event) => {
              // Without this, pressing Enter would submit the form natively and load the page
              // again. The query has already been passed on, so it's enough to close the popover.
              event.preventDefault();
              setSearching(false);
            }}
          >
            <input
              type="search"
              className="vl-input min-w-0 flex-1"
              aria-label={t('profilePeople.search')}
              placeholder={t('profilePeople.search')}
              value={query}
              onChange={(event) => onQuery(event.currentTarget.value)}
            />
            <Popover.Close asChild>
              <Button variant="ghost" size="icon-sm" aria-label={t('common.close')}>
                <XIcon size={16} />
              </Button>
            </Popover.Close>
          </form>
        </Popover.Content>
      </Popover.Root>

      <DropdownMenu.Root modal={false}>
        <DropdownMenu.Trigger>
          <Button variant="ghost" size="icon-sm" tooltip aria-label={t('profilePeople.view')}>
            <ViewIcon size={16} />
          </Button>
        </DropdownMenu.Trigger>
        <DropdownMenu.Content align="end">
          <DropdownMenu.RadioGroup
            value={view}
            onValueChange={(value) => onView(value as PeopleView)}
          >
            <DropdownMenu.RadioItem value="graph" mark="check">
              <WaypointsIcon size={16} />
              {t('profilePeople.graph')}
            </DropdownMenu.RadioItem>
            <DropdownMenu.RadioItem value="list" mark="check">
              <ListIcon size={16} />
              {t('profilePeople.list')}
            </DropdownMenu.RadioItem>
          </DropdownMenu.RadioGroup>
        </DropdownMenu.Content>
      </DropdownMenu.Root>
    </div>
  );
}
