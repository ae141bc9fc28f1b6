/*
 * Shows the public download page while its data is loading, loaded or failed. The outer component
 * fetches the downloads and keeps the header visible meanwhile; the inner one gets only loaded
 * data and derives the cards, the guides and the update date from it. The session flag serves both
 * the back button and the entries.
 */
import { goBackTo } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { QrCode } from '#features/sharing/QrCode.tsx';
import { formatDate } from '#texts/dates.ts';
import { dateOfIsoDayKey } from '#texts/isoDayKey.ts';
import { useTranslation } from '#texts/texts.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { StartButton } from '../landing/StartButton.tsx';
import { DownloadCard } from './DownloadCard.tsx';
import { buildDownloadEntries, type Downloads } from './downloadEntries.ts';
import { InstallHelp } from './InstallHelp.tsx';
import { buildInstallGuides } from './installGuides.ts';
import { useDownloads } from './useDownloads.ts';
import { detectDesktopPlatform, isMobileUserAgent } from '#hosts/visitorDevice.ts';
import { useHasSession } from '../useHasSession.ts';

/**
 * Used for the placeholders as well, so the columns stay the same when the cards replace them.
 */
const grid = 'grid gap-3 sm:grid-cols-2';

function KnownDownloads({ downloads, hasSession }: { downloads: Downloads; hasSession: boolean }) {
  const { t } = useTranslation();
  const { userAgent } = navigator;
  // Detected once and passed to both builders, so cards and guides work from the same platform.
  const platform = detectDesktopPlatform(userAgent);
  const guides = buildInstallGuides(downloads.releases, platform);
  // The help section is skipped when there are no guides. The QR code holds the address as it is
  // at render time, query and hash included, and is left out on mobile browsers. `updatedAt` is a
  // day key that must be turned into a date before it can be formatted.
  return (
    <>
      <ul className={grid}>
        {buildDownloadEntries(downloads, { platform, hasSession }, t).map((entry) => (
          <DownloadCard key={entry.key} entry={entry} />
        ))}
      </ul>
      {guides.length > 0 && <InstallHelp guides={guides} />}
      <footer className="flex flex-wrap items-center gap-x-4 gap-y-2 text-xs text-muted">
        {!isMobileUserAgent(userAgent) && (
          <>
            <QrCode value={window.location.href} size={76} alt={t('download.qrAlt')} />
            <span>{t('download.scanHint')}</span>
          </>
        )}
        <span className="ml-auto">
          {t('download.updated', {
            date: formatDate(dateOfIsoDayKey(downloads.manifest.updatedAt)),
          })}
        </span>
      </footer>
    </>
  );
}

/** Every way to get the application, for visitors with a browser of their own. */
export function DownloadList() {
  const { t } = useTranslation();
  const hasSession = useHasSession();
  const downloads = useDownloads();

  // The back button passes the home route with a session and the info route without one. The
  // numbers in the placeholder list serve only as React keys; their count doesn't depend on the
  // entries that arrive later.
  return (
    <PublicPageShell actions={<StartButton variant="secondary" size="sm" />}>
      <PageFrame bodyClassName="gap-12 pt-4">
        <PageHeader
          hero
          title={t('download.title')}
          description={t('download.tagline')}
          leading={
            <BackButton
              label={t('common.back')}
              onClick={() => goBackTo(hasSession ? appRoutes.home : appRoutes.info)}
            />
          }
        />
        <LoadedView
          loaded={downloads}
          message={t('download.error')}
          placeholder={
            <div className={grid}>
              {[1, 2, 3, 4, 5, 6].map((place) => (
                <Skeleton key={place} className="h-18 rounded-lg" />
              ))}
            </div>
          }
        >
          {(known) => <KnownDownloads downloads={known} hasSession={hasSession} />}
        </LoadedView>
      </PageFrame>
    </PublicPageShell>
  );
}
