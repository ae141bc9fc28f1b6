/*
 * Renders the list of filed moments with its heading, count, search field and type filter. The
 * list, the filters and the functions that change them all come from `knowledge`, so this
 * component keeps no state. Input goes to that object, and its new values come back through the
 * props. The result is a loading placeholder, an error, an empty state or rows, and each row
 * passes its own moment to `onOrganize`.
 */
import type { ReactNode } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import type { Moment } from '#models/moments/moment.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { SearchField } from '#ui/form/SearchField.tsx';
import { BookOpenIcon, SearchIcon } from '#ui/icons/icons.ts';
import { PageSection } from '#ui/page/PageSection.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { MoreButton } from '#ui/status/MoreButton.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { KnowledgeRow } from './KnowledgeRow.tsx';
import { type KnowledgeList, knowledgeTypes } from './useKnowledgeList.ts';

interface KnowledgeContentsProps {
  knowledge: KnowledgeList;
  /** Buttons for the folder that is shown. */
  actions?: ReactNode;
  /** A link to the timeline, where the user can add moments to the knowledge base. */
  toTimeline: ReactNode;
  onOrganize: (moment: Moment) => void;
}

/** Lists the moments in one folder or in the whole knowledge base, with a search field. */
export function KnowledgeContents({
  knowledge,
  actions,
  toTimeline,
  onOrganize,
}: KnowledgeContentsProps) {
  const { t } = useTranslation();
  const { list, folder, typed, type, clearQuery } = knowledge;

  // Without a loaded list, the text depends on the error: none means that loading goes on. With a
  // list, it counts the loaded items only. If 20 are loaded and `has_more` is true, it uses the
  // wording for a partly loaded list with 20, because the total isn't known here; otherwise 20 is
  // the full count.
  function countText(): string {
    if (!list.value)
      return t(list.error === undefined ? 'knowledge.loading' : 'knowledge.unavailable');
    const { items, has_more } = list.value;
    return t(has_more ? 'knowledge.loadedCount' : 'knowledge.itemCount', { count: items.length });
  }

  // The empty string stands for all types in the select element, since an option can't hold
  // `undefined`: `type ?? ''` maps to it, and `chooseType` receives it when the user goes back to
  // all types. The button for more items depends on `has_more` alone, so it can also appear below
  // an empty list.
  return (
    <PageSection
      title={folder?.name ?? t('knowledge.all')}
      meta={<output>{countText()}</output>}
      action={actions}
    >
      <div className="flex flex-wrap gap-2">
        <SearchField
          className="min-w-0 grow basis-[13rem]"
          label={t('knowledge.search')}
          placeholder={t(folder ? 'knowledge.searchInFolder' : 'knowledge.search')}
          value={typed}
          onChange={({ target }) => knowledge.setTyped(target.value)}
          onClear={typed ? clearQuery : undefined}
        />
        <select
          aria-label={t('knowledge.filterType')}
          className="vl-input w-auto max-sm:w-full"
          value={type ?? ''}
          onChange={({ target }) => knowledge.chooseType(target.value)}
        >
          <option value="">{t('knowledge.allTypes')}</option>
          {knowledgeTypes.map((each) => (
            <option key={each} value={each}>
              {t(`moment.type.${each}`)}
            </option>
          ))}
        </select>
      </div>
      <LoadedView
        loaded={list}
        message={t('knowledge.loadFailed')}
        placeholder={<Skeleton variant="rows" label={t('knowledge.loading')} />}
      >
        {({ items }) =>
          items.length === 0 ? (
            <NothingFiled knowledge={knowledge} toTimeline={toTimeline} />
          ) : (
            <ul className="vl-card divide-y divide-line text-sm">
              {items.map((moment) => (
                <KnowledgeRow
                  key={moment.id}
                  moment={moment}
                  onOrganize={() => onOrganize(moment)}
                />
              ))}
            </ul>
          )
        }
      </LoadedView>
      {list.value?.has_more && <MoreButton list={list} label={t('knowledge.loadMore')} />}
    </PageSection>
  );
}

/**
 * Explains an empty list and offers a way on that fits the cause.
 */
function NothingFiled({
  knowledge: { folder, filtered, clearFilters },
  toTimeline,
}: Pick<KnowledgeContentsProps, 'knowledge' | 'toTimeline'>) {
  const { t } = useTranslation();
  // Filters are checked first, because a filtered list says nothing about whether the folder
  // itself is empty. The user gets a button that clears the filters, not an invitation to add
  // moments.
  if (filtered)
    return (
      <EmptyState
        icon={SearchIcon}
        title={t('knowledge.empty')}
        hint={t('knowledge.noResultsHint')}
        action={
          <Button variant="secondary" onClick={clearFilters}>
            {t('knowledge.clearFilters')}
          </Button>
        }
      />
    );
  // Without filters, the folder or the whole knowledge base really has no moments to show, so the
  // action leads to the timeline, where moments can be added.
  return (
    <EmptyState
      icon={BookOpenIcon}
      title={t(folder ? 'knowledge.emptyFolder' : 'knowledge.emptyLibrary')}
      hint={t('knowledge.emptyHint')}
      action={toTimeline}
    />
  );
}
