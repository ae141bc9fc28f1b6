/*
 * Lists the knowledge entries in parts, with a search, figures and a window for writing. Typing
 * changes only `typed`; submitting the form copies it to `query`, which selects the list that is
 * loaded. Rows and buttons set `edited` to open the editor. After saving, the list is loaded
 * again, whereas a deleted entry is taken out of the loaded list without a request. The figures
 * for visible and loaded entries count only the parts loaded so far, while the total comes from
 * the service.
 */
import { useState } from 'react';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { Stat, StatList } from '#ui/common/Stat.tsx';
import { isNobodyWriting } from '#ui/environment/isNobodyWriting.ts';
import { useRevalidation } from '#ui/environment/revalidateOnReturn.ts';
import { useLatest } from '#ui/environment/useLatest.ts';
import { SearchField } from '#ui/form/SearchField.tsx';
import { BookOpenIcon, PlusIcon, SearchIcon } from '#ui/icons/icons.ts';
import { AnimatedIcon } from '#ui/motion/AnimatedIcon.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { useConfirm } from '#ui/sheet/useConfirm.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { MoreButton } from '#ui/status/MoreButton.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useLoadedList } from '#ui/status/useLoadedList.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { knowledgeApi } from './api.ts';
import type { KnowledgeEntryRecord } from './calls.ts';
import { KnowledgeEntryEditor } from './KnowledgeEntryEditor.tsx';
import { KnowledgeEntryRow } from './KnowledgeEntryRow.tsx';

/**
 * Used for the first part and for each further one, and smaller than the default of 50 in
 * `listKnowledge`.
 */
const partSize = 30;

/** Shows the knowledge base of the organization, in which all members can write. */
export default function EnterpriseKnowledgePage() {
  const { t } = useTranslation();
  const show = useToast();
  // Without a user this is undefined, which equals no creator id, so no row is marked as the
  // user's own.
  const userId = useAuthStore(({ user }) => user?.id);
  const [typed, setTyped] = useState('');
  const [query, setQuery] = useState('');
  // Has three states: undefined keeps the editor closed, `{}` opens it for a new entry, and `{
  // entry }` opens it for changing that entry.
  const [edited, setEdited] = useState<{ entry?: KnowledgeEntryRecord }>();
  const [confirm, dialog] = useConfirm();
  // The number of loaded entries is the offset of the next part. For the first part `loaded` is
  // undefined, so `listKnowledge` starts at 0; with 30 entries loaded, the next request starts at
  // 30.
  const list = useLoadedList(
    query,
    (loaded?: { items: KnowledgeEntryRecord[]; total: number }) =>
      knowledgeApi.listKnowledge({ query, offset: loaded?.items.length, limit: partSize }),
    ({ id }) => id,
  );
  // The user may search for something else while an entry is being deleted.
  const latestList = useLatest(list);
  // Before the first response both fall back to empty, so `items.length < total` is false and no
  // button for more entries appears.
  const { items = [], total = 0 } = list.value ?? {};
  useRevalidation(list.refresh, {
    eachMinute: true,
    // Holds back only the automatic refresh. The refresh button and a repeated search load the
    // list regardless.
    canRefresh: () => isNobodyWriting() && !list.hasLoadedMore,
  });
  /** Shows a dash instead of 0 until the list has loaded. */
  const figure = (count: number) => (list.value ? count : '–');

  // Setting `query` to the value it already has would change nothing, so repeating a search has to
  // reload explicitly. For example, typing " hours " while "hours" is shown reloads the list, and
  // typing "tides" switches to another one.
  function search(): void {
    const trimmedQuery = typed.trim();
    if (trimmedQuery === query) void list.reload();
    else setQuery(trimmedQuery);
  }

  // Lowers the total by the number of entries really removed. With 30 of 40 loaded, removing one
  // gives 40 + 29 - 30 = 39, and the next part then starts at offset 29. If the current list
  // doesn't contain the entry, the total stays as it is.
  function removeFromList(deleted: KnowledgeEntryRecord): void {
    latestList.current.change((value) => {
      const items = value.items.filter(({ id }) => id !== deleted.id);
      return { items, total: value.total + items.length - value.items.length };
    });
  }

  // Shared by the page header and the empty list, which differ only in how prominent the button
  // is.
  const create = (variant: 'primary' | 'secondary') => (
    <Button variant={variant} size="sm" onClick={() => setEdited({})}>
      <PlusIcon size={15} />
      {t('enterprise.newEntry')}
    </Button>
  );
  return (
    <PageFrame width="wide">
      <PageHeader title={t('enterprise.title')} actions={create('primary')} />
      <StatList>
        <Stat label={t('enterprise.total')} value={figure(total)} />
        <Stat
          label={t('enterprise.organizationVisible')}
          value={figure(items.filter(({ visibility }) => visibility === 'organization').length)}
        />
        <Stat label={t('enterprise.loaded')} value={figure(items.length)} />
      </StatList>
      <search>
        <form
          className="flex flex-wrap items-center gap-2"
          onSubmit={(event) => {
            // The browser would otherwise submit the form itself and load the page again.
            event.preventDefault();
            search();
          }}
        >
          <SearchField
            className="min-w-0 grow basis-[9rem]"
            label={t('enterprise.searchLabel')}
            placeholder={t('enterprise.searchPlaceholder')}
            value={typed}
            onChange={({ target }) => setTyped(target.value)}
            onClear={
              query
                ? () => {
                    // Both must be emptied: `typed` clears the field, and `query` brings back the
                    // whole list without another submit.
                    setTyped('');
                    setQuery('');
                  }
                : undefined
            }
          />
          <Button type="submit" variant="secondary">
            {t('enterprise.searchAction')}
          </Button>
          <Button
            variant="ghost"
            aria-label={t('enterprise.refresh')}
            tooltip
            disabled={list.loading}
            onClick={list.reload}
          >
            <AnimatedIcon kind="refresh" size={16} busy={list.loading} />
          </Button>
        </form>
      </search>
      <PageSection>
        <LoadedView loaded={list} placeholder={<Skeleton variant="rows" rows={6} />}>
          {() =>
            items.length === 0 ? (
              <EmptyState
                icon={query ? SearchIcon : BookOpenIcon}
                title={t(query ? 'enterprise.noResults' : 'enterprise.emptyTitle')}
                hint={t(query ? 'enterprise.noResultsHint' : 'enterprise.emptyHint')}
                action={!query && create('secondary')}
              />
            ) : (
              <ul
                aria-label={t('enterprise.listLabel')}
                className="vl-card divide-y divide-line text-sm"
              >
                {items.map((entry) => (
                  <KnowledgeEntryRow
                    key={entry.id}
                    entry={entry}
                    mine={entry.creator_user_id === userId}
                    confirm={confirm}
                    onEdit={() => setEdited({ entry })}
                    onDeleted={() => removeFromList(entry)}
                  />
                ))}
              </ul>
            )
          }
        </LoadedView>
        {items.length < total && <MoreButton list={list} label={t('enterprise.loadMore')} />}
      </PageSection>
      <KnowledgeEntryEditor
        edited={edited}
        onEdit={setEdited}
        onClose={() => setEdited(undefined)}
        onSaved={() => {
          // Closes the editor first, so the user doesn't wait for the list. The list is reloaded
          // instead of patched, because the saved entry may not match the current search.
          setEdited(undefined);
          show(t('enterprise.saved'), 'success');
          void list.reload();
        }}
      />
      {dialog}
    </PageFrame>
  );
}
