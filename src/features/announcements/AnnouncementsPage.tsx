/*
 * Shows the list of announcements from the shared store, with buttons to mark all as read and to
 * load further pages. The store holds the data and the paging token, while the page itself only
 * remembers which card is open. Opening a card marks it as read through the store, which also
 * updates the count in the header.
 */
import { useEffect, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { BellIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { useSaving } from '#ui/toast/useSaving.ts';
import { AnnouncementCard } from './AnnouncementCard.tsx';
import { useAnnouncementStore } from './announcementStore.ts';

export default function AnnouncementsPage() {
  const { t } = useTranslation();
  const store = useAnnouncementStore();
  const { items, error, unreadCount, nextPageToken, load, loadMore, markAllRead } = store;
  // Separate from `further`, so that each button shows only its own progress.
  const marking = useSaving();
  const further = useSaving();
  // Holds a single id, so at most one card is open. With 'a' open, a click on 'b' stores 'b' and
  // thereby closes 'a'; another click on 'b' stores undefined.
  const [openId, setOpenId] = useState<string>();
  // Without `force`, this sends no request if the store already has a list. `void` discards the
  // promise, because React accepts only a cleanup function or undefined from an effect.
  useEffect(() => void load(), [load]);

  // The list is loaded again every few minutes. If that fails, keep showing the old list without an error.
  const loaded = {
    value: items,
    error: items ? undefined : error,
    // `force` makes the store send a request even if it already has a list.
    reload: () => load({ force: true }),
  };
  return (
    <PageFrame width="read">
      <PageHeader
        className="vl-full-description"
        title={t('announcements.title')}
        description={t('announcements.subtitle')}
        actions={
          unreadCount > 0 && (
            <Button
              variant="secondary"
              size="sm"
              loading={marking.saving}
              onClick={() => void marking.save(markAllRead, t('announcements.markReadFailed'))}
            >
              {`${t('announcements.markAllRead')} · ${unreadCount}`}
            </Button>
          )
        }
      />
      <LoadedView loaded={loaded}>
        {(announcements) =>
          announcements.length === 0 ? (
            <EmptyState
              icon={BellIcon}
              title={t('announcements.emptyTitle')}
              hint={t('announcements.emptyHint')}
            />
          ) : (
            <div className="grid gap-3">
              {announcements.map((item) => {
                const { announcement_id: id } = item;
                const open = id === openId;
                return (
                  <AnnouncementCard
                    key={id}
                    item={item}
                    open={open}
                    onToggle={() => setOpenId(open ? undefined : id)}
                  />
                );
              })}
              {nextPageToken && (
                <Button
                  variant="secondary"
                  className="justify-self-center"
                  loading={further.saving}
                  onClick={() => void further.save(loadMore)}
                >
                  {t('announcements.loadMore')}
                </Button>
              )}
            </div>
          )
        }
      </LoadedView>
    </PageFrame>
  );
}
