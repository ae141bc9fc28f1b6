/*
 * Lists the links stored on this device, and opens one through the router when its row is chosen.
 * The hook holds the list in state and replaces it with what is in storage whenever the page is
 * shown again. The page itself doesn't write to storage. With an empty list, it shows a hint and
 * leaves out the count in the header.
 */
import { useEffect, useState } from 'react';
import { useNavigate } from 'react-router';
import { formatDateTime } from '#i18n/dates.ts';
import { useTranslation } from '#i18n/texts.ts';
import { appRoutes } from '#routing/paths.ts';
import { EmptyState } from '#ui/common/EmptyState.tsx';
import { List, ListRow } from '#ui/common/ListRow.tsx';
import { FileTextIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import { readRecentShares } from './recentShares.ts';

/**
 * Returns the links that were opened on this device. Reads them again when the page becomes visible, because another
 * page of the mini program may have added links.
 */
function useRecentShares() {
  // The function is passed, not called, so that storage is read for the first render and not for
  // each one.
  const [shares, setShares] = useState(readRecentShares);
  useEffect(() => {
    // One abort removes both listeners when the page unmounts.
    const page = new AbortController();
    const { signal } = page;
    // `visibilitychange` also fires when the page gets hidden, and reading is pointless then.
    const readAgain = () => {
      if (!document.hidden) setShares(readRecentShares());
    };
    // A page restored from the back/forward cache keeps its old state and doesn't run its effects
    // again, so `pageshow` has to trigger the reading.
    window.addEventListener('pageshow', readAgain, { signal });
    document.addEventListener('visibilitychange', readAgain, { signal });
    return () => page.abort();
  }, []);
  return shares;
}

/** Lists the shared moments that were opened on this device. */
export default function RecentSharesPage() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  const shares = useRecentShares();
  const label = t('ui2.miniProgram.recents.title');
  // `||` also replaces an empty title, which `??` would leave as a row without text.
  const titleOf = (title: string) => title || t('share.sharedMoment');
  return (
    <PublicPageShell>
      <PageFrame width="read">
        <PageHeader
          title={label}
          after={shares.length > 0 && <span className="text-sm text-muted">{shares.length}</span>}
        />
        {shares.length > 0 ? (
          <List label={label}>
            {shares.map(({ token, title, typeLabel, openedAt }) => (
              <ListRow
                key={token}
                leading={<FileTextIcon size={16} />}
                title={titleOf(title)}
                description={typeLabel}
                meta={formatDateTime(openedAt)}
                ariaLabel={t('ui2.miniProgram.recents.open', { title: titleOf(title) })}
                onOpen={() => void navigate(appRoutes.share(token))}
              />
            ))}
          </List>
        ) : (
          <EmptyState
            icon={FileTextIcon}
            title={t('ui2.miniProgram.recents.emptyTitle')}
            hint={t('ui2.miniProgram.recents.emptyHint')}
          />
        )}
      </PageFrame>
    </PublicPageShell>
  );
}
