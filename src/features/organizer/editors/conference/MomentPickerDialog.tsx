/*
 * Shows a searchable list of moments in a sheet, loaded page by page. The typed text becomes the
 * query only after a pause, and the query is part of the key of the list, so another query stands
 * for another list. Opening a row hands the moment to `onSelect` and does nothing else, so closing
 * the sheet is up to the caller.
 */
import { useEffect, useState } from 'react';
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { momentsApi } from '#models/moments/api.ts';
import type { Moment } from '#models/moments/moment.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { List, ListRow } from '#ui/common/ListRow.tsx';
import { SearchField } from '#ui/form/SearchField.tsx';
import { FileAudioIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { MoreButton } from '#ui/status/MoreButton.tsx';
import { useLoadedList } from '#ui/status/useLoadedList.ts';

interface MomentPickerDialogProps {
  open: boolean;
  onClose: () => void;
  onSelect: (moment: Moment) => void;
}

interface FoundMoments {
  items: Moment[];
  has_more: boolean;
}

/**
 * The most moments to ask for in one request. The next offset is the number of moments already
 * loaded: 0 at first, then 50 after a full page.
 */
const pageSize = 50;
const pauseMs = 250;

/** Returns the search text after a short pause in typing. An empty text is returned at once. */
function useTypedSearch(text: string): string {
  const trimmedText = text.trim();
  const [searchedText, setSearchedText] = useState(trimmedText);
  // Set while rendering and not in an effect, so React renders again with the empty text right
  // away, without waiting for the timer. The check of `searchedText` ends the repetition, as it is
  // false in the next pass.
  if (!trimmedText && searchedText) setSearchedText('');
  // Each change of the trimmed text cancels the running timer and starts a new one. With keys
  // pressed at 0, 100 and 200 ms, only the last text is taken, at about 450 ms. A space typed at
  // the end changes nothing here and doesn't prolong the wait.
  useEffect(() => {
    const timer = setTimeout(() => setSearchedText(trimmedText), pauseMs);
    return () => clearTimeout(timer);
  }, [trimmedText]);
  return searchedText;
}

/** Lets an organizer select one of their moments. */
export function MomentPickerDialog({ open, onClose, onSelect }: MomentPickerDialogProps) {
  const { t } = useTranslation();
  const [text, setText] = useState('');
  const query = useTypedSearch(text);
  // While the sheet is closed, the key is undefined. The prefix keeps the key of an empty query
  // apart from that, so an open sheet lists moments before anything is typed.
  const list = useLoadedList(
    open ? `search ${query}` : undefined,
    async (loaded?: FoundMoments): Promise<FoundMoments> => {
      const { moments, has_more } = await momentsApi.listMoments({
        query: query || undefined,
        limit: pageSize,
        offset: loaded?.items.length ?? 0,
      });
      // Returns the new page alone, without the items in `loaded`. Joining the pages is left to
      // `useLoadedList`, which gets the id of a moment from the function below.
      return { items: moments, has_more };
    },
    ({ id }) => id,
  );
  // Each row shows when the moment occurred, or when it was created if the first is missing.
  return (
    <FloatingSheet
      open={open}
      title={t('conference.manage.attachTitle')}
      width={560}
      onClose={onClose}
    >
      <div className="grid gap-3">
        <p className="text-sm text-muted">{t('conference.manage.attachHint')}</p>
        <SearchField
          data-autofocus
          label={t('conference.manage.searchMoments')}
          value={text}
          onChange={({ target }) => setText(target.value)}
        />
        <LoadedView loaded={list} message={errorMessage(list.error)}>
          {({ items, has_more }) =>
            items.length > 0 ? (
              <>
                <List label={t('conference.manage.attachTitle')}>
                  {items.map((moment) => (
                    <ListRow
                      key={moment.id}
                      title={moment.title}
                      description={formatDateTime(moment.occurred_at ?? moment.created_at)}
                      onOpen={() => onSelect(moment)}
                    />
                  ))}
                </List>
                {has_more && <MoreButton list={list} label={t('common.loadMore')} />}
              </>
            ) : (
              <EmptyState compact icon={FileAudioIcon} title={t('conference.manage.noMoments')} />
            )
          }
        </LoadedView>
      </div>
    </FloatingSheet>
  );
}
