/*
 * Shows a sheet that announces a newer release and links to its download. UpdatePrompt starts the
 * release checks, reads the release from the store and waits for both an idle recorder and its
 * turn among the dialogs. ReleaseAnnouncement draws the content, and every way out of the sheet
 * ends in the store's `dismiss`.
 */
import { useEffect } from 'react';
import { isRecorderBusy } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { startReleaseChecks } from '#features/updates/releaseChecks.ts';
import { type AppRelease, releaseDownloadUrl } from '#features/updates/releases.ts';
import { useReleaseUpdateStore } from '#features/updates/releaseStore.ts';
import { isNativeShell } from '#hosts/facts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { BrandLockup } from '#ui/brand/BrandLockup.tsx';
import { useDialogTurn } from '#ui/dialogQueue/useDialogTurn.ts';
import { ArrowRightIcon, DownloadIcon, XIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';

/**
 * Only the two version numbers and the download address depend on the release. The highlights are
 * fixed texts, so they read the same for each version. The download link opens a new tab and also
 * dismisses the announcement, since this page stays open behind it.
 */
function ReleaseAnnouncement({ release }: { release: AppRelease }) {
  const { t } = useTranslation();
  const dismiss = useReleaseUpdateStore((updates) => updates.dismiss);
  return (
    <div className="flex flex-col gap-5 p-6">
      <header className="flex items-center justify-between">
        <BrandLockup />
        <IconButton
          className="-mr-2 size-8 text-muted hover:bg-surface hover:text-ink"
          aria-label={t('update.later')}
          onClick={dismiss}
        >
          <XIcon size={16} />
        </IconButton>
      </header>
      <div className="flex flex-col gap-1">
        <p className="text-xl font-semibold text-ink">{t('update.available')}</p>
        <p className="flex items-center gap-2 text-sm text-muted tabular-nums">
          v{release.currentVersion}
          <ArrowRightIcon size={14} />
          <strong className="font-semibold text-accent">v{release.version}</strong>
        </p>
      </div>
      <section className="flex flex-col gap-2 border-t border-line pt-4 text-sm">
        <h3 className="font-medium text-ink">{t('update.whatsNew')}</h3>
        <ul className="list-disc space-y-1 pl-5 text-muted marker:text-faint">
          <li>{t('update.highlights.features')}</li>
          <li>{t('update.highlights.performance')}</li>
          <li>{t('update.highlights.fixes')}</li>
        </ul>
      </section>
      <footer className="flex flex-wrap justify-end gap-2">
        <Button variant="ghost" onClick={dismiss}>
          {t('update.later')}
        </Button>
        <Button asChild>
          <a href={releaseDownloadUrl(release)} target="_blank" rel="noreferrer" onClick={dismiss}>
            <DownloadIcon size={16} />
            {t('update.cta')}
          </a>
        </Button>
      </footer>
    </div>
  );
}

/** Announces a new release of the native application, but not during a recording. */
export function UpdatePrompt() {
  const { t } = useTranslation();
  const { release, dismiss } = useReleaseUpdateStore();
  // Checks start once per mount and only in a native shell. Whatever startReleaseChecks returns
  // serves as the cleanup, so it has to be a function or undefined.
  useEffect(() => (isNativeShell() ? startReleaseChecks() : undefined), []);
  const busy = useRecorderStore(isRecorderBusy);
  // A turn is requested only while there is a release and the recorder is idle. A recording
  // withdraws the request but leaves the release in the store, so the announcement can still come
  // afterwards.
  const mayOpen = useDialogTurn(release !== null && !busy);
  // The sheet is rendered even without a release and is controlled through `open`, so its content
  // needs its own check for null.
  return (
    <FloatingSheet open={mayOpen} onClose={dismiss} ariaLabel={t('update.available')} width={400}>
      {release && <ReleaseAnnouncement release={release} />}
    </FloatingSheet>
  );
}
