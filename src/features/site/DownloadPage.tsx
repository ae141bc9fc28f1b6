/*
 * Chooses what a visitor to the download page gets: a redirect home inside the native shell, a
 * separate screen inside the mini program, and the full list otherwise. The list loads its
 * downloads first, then builds cards and install guides from them together with the desktop
 * platform read from the user agent. Each card picks its action from the fields of its entry.
 * Whether the visitor has a session selects the route given to the back button and is also passed
 * on to the building of the entries.
 */
import { Navigate } from 'react-router';
import { QrCode } from '#features/sharing/QrCode.tsx';
import { isNativeShell } from '#hosts/facts.ts';
import { useIsMiniProgram } from '#hosts/miniProgram.ts';
import { detectDesktopPlatform, isMobileUserAgent } from '#hosts/visitorDevice.ts';
import { formatDate } from '#i18n/dates.ts';
import { dateOfIsoDayKey } from '#i18n/isoDayKey.ts';
import { useTranslation } from '#i18n/texts.ts';
import { goBackTo } from '#routing/navigation.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { BackButton } from '#ui/page/BackButton.tsx';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PageSection } from '#ui/page/PageSection.tsx';
import { PublicLink } from '#ui/page/PublicLink.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { Skeleton } from '#ui/status/Skeleton.tsx';
import { useBriefFlag } from '#ui/toast/useBriefFlag.ts';
import { buildDownloadEntries, type Downloads } from './download/downloadEntries.ts';
import type { DownloadEntry } from './download/downloadEntry.ts';
import { buildInstallGuides, type InstallGuide } from './download/installGuides.ts';
import { MiniProgramDownloadScreen } from './download/MiniProgramDownloadScreen.tsx';
import { useDownloads } from './download/useDownloads.ts';
import { StartButton } from './landing/StartButton.tsx';
import { useHasSession } from './useHasSession.ts';

/**
 * Chooses the control by priority: `copy` wins over `to`, and `to` wins over `url`. An entry with
 * both `copy` and `url` therefore gets only the copy button.
 */
function CardAction({ entry: { cta, to, url, external, copy } }: { entry: DownloadEntry }) {
  const { t } = useTranslation();
  const [copied, showCopied] = useBriefFlag(2000);
  if (copy) {
    // A successful copy swaps the label for the confirmation as long as the flag is set. The empty
    // rejection handler keeps a failed copy from becoming an unhandled rejection, and the label
    // then stays as it was.
    return (
      <Button
        variant="secondary"
        size="sm"
        onClick={() => copyText(copy).then(showCopied, () => {})}
      >
        {copied ? t('download.cliCopied') : cta}
      </Button>
    );
  }
  if (!to && !url) return <span className="text-xs text-muted">{cta}</span>;
  // Spread onto the plain anchor only; a link made from `to` doesn't get these attributes even if
  // `external` is set.
  const elsewhere = external ? { target: '_blank', rel: 'noreferrer' } : {};
  return (
    <Button size="sm" asChild>
      {to ? (
        <PublicLink to={to}>{cta}</PublicLink>
      ) : (
        <a href={url} {...elsewhere}>
          {cta}
        </a>
      )}
    </Button>
  );
}

function DownloadCard({ entry }: { entry: DownloadEntry }) {
  const { icon: Icon, name, meta, hint, current } = entry;
  // `current || undefined` drops the attribute for false. React would otherwise write
  // `data-current="false"`, and the accent border, which depends on the attribute being present,
  // would show on this card too. `hint` appears only when `meta` is null or undefined; an empty
  // `meta` leaves the line out.
  return (
    <li
      data-current={current || undefined}
      className="vl-card flex flex-wrap items-center gap-3 p-4 data-current:border-accent"
    >
      <Icon size={22} aria-hidden className="shrink-0 text-muted" />
      <div className="min-w-0 flex-1 basis-[6rem] wrap-break-word">
        <h2 className="font-semibold">{name}</h2>
        {(meta ?? hint) && <p className="text-xs text-muted">{meta ?? hint}</p>}
      </div>
      <CardAction entry={entry} />
    </li>
  );
}

/**
 * The text key of a step is also its React key, so a guide can't list the same key twice.
 */
function InstallHelp({ guides }: { guides: readonly InstallGuide[] }) {
  const { t } = useTranslation();
  return (
    <PageSection title={t('download.install.title')} labelledBy="download-install-help">
      <div className="grid gap-x-10 gap-y-6 sm:grid-cols-2">
        {guides.map(({ key, titleKey, introKey, stepKeys, current }) => (
          <div key={key} data-current={current || undefined}>
            <h3 className="font-semibold">{t(titleKey)}</h3>
            {introKey && <p className="text-muted">{t(introKey)}</p>}
            <ol className="mt-1.5 grid list-decimal gap-1.5 pl-[1.4em] marker:text-faint">
              {stepKeys.map((stepKey) => (
                <li key={stepKey}>{t(stepKey)}</li>
              ))}
            </ol>
          </div>
        ))}
      </div>
    </PageSection>
  );
}

/**
 * Shared by the loaded cards and their placeholders, so both stand in the same columns.
 */
const grid = 'grid gap-3 sm:grid-cols-2';

function KnownDownloads({ downloads, hasSession }: { downloads: Downloads; hasSession: boolean }) {
  const { t } = useTranslation();
  const { userAgent } = navigator;
  const platform = detectDesktopPlatform(userAgent);
  // The same detected platform goes to the guides and the cards. An empty result leaves out the
  // whole help section, heading included.
  const guides = buildInstallGuides(downloads.releases, platform);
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

/** Lists all ways to get the application, for visitors in an ordinary browser. */
function DownloadList() {
  const { t } = useTranslation();
  const hasSession = useHasSession();
  const downloads = useDownloads();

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
          {(loadedDownloads) => (
            <KnownDownloads downloads={loadedDownloads} hasSession={hasSession} />
          )}
        </LoadedView>
      </PageFrame>
    </PublicPageShell>
  );
}

export default function DownloadPage() {
  // Called before the early return, because React needs the same hooks in the same order at each
  // render.
  const inMiniProgram = useIsMiniProgram();
  // `replace` keeps this page out of the history, so going back doesn't land here and redirect
  // again.
  if (isNativeShell()) return <Navigate to={appRoutes.home} replace />;
  return inMiniProgram ? <MiniProgramDownloadScreen /> : <DownloadList />;
}
