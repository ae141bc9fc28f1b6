import { goBackTo } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { QrCode } from '#features/sharing/QrCode.tsx';
import { useAuthStore } from '#features/account/session/authStore.ts';
import { useTranslation } from '#texts/texts.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { StartButton } from '../landing/StartButton.tsx';
import { DownloadCard } from './DownloadCard.tsx';
import { buildDownloadEntries } from './downloadEntries.ts';
import { InstallHelp } from './InstallHelp.tsx';
import { buildInstallGuides } from './installGuides.ts';
import { useDownloads } from './useDownloads.ts';
import { detectDesktopPlatform, isMobileUserAgent } from './visitorDevice.ts';

const grid = 'grid gap-3 sm:grid-cols-2';

/** Every way to get the application, for visitors with a browser of their own. */
export function DownloadList() {
  const { t } = useTranslation();
  const authed = useAuthStore((session) => session.authed);
  const { manifest, releases, failure, reload } = useDownloads();
  const { userAgent } = navigator;
  const platform = detectDesktopPlatform(userAgent);
  const downloads = manifest && releases && { manifest, releases };
  const guides = releases ? buildInstallGuides(releases, platform) : [];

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
              onClick={() => goBackTo(authed ? appRoutes.home : appRoutes.info)}
            />
          }
        />
        {failure !== undefined && downloads && (
          <ErrorNotice message={t('download.error')} onRetry={reload} />
        )}
        {failure !== undefined && !downloads && (
          <LoadFailedView error={t('download.error')} cause={failure} onRetry={reload} />
        )}
        {downloads ? (
          <ul className={grid}>
            {buildDownloadEntries(downloads, { platform, authed }, t).map((entry) => (
              <DownloadCard key={entry.key} entry={entry} />
            ))}
          </ul>
        ) : (
          failure === undefined && (
            <div className={grid}>
              {[1, 2, 3, 4, 5, 6].map((place) => (
                <Skeleton key={place} className="h-18 rounded-lg" />
              ))}
            </div>
          )
        )}
        {guides.length > 0 && <InstallHelp guides={guides} />}
        {manifest && (
          <footer className="flex flex-wrap items-center gap-x-4 gap-y-2 text-xs text-muted">
            {!isMobileUserAgent(userAgent) && (
              <>
                <QrCode value={window.location.href} size={76} alt={t('download.qrAlt')} />
                <span>{t('download.scanHint')}</span>
              </>
            )}
            <span className="ml-auto">{t('download.updated', { date: manifest.updatedAt })}</span>
          </footer>
        )}
      </PageFrame>
    </PublicPageShell>
  );
}
