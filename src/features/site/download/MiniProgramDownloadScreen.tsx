/*
 * Shows one link with numbered steps and a button that copies it, for opening outside the mini
 * program. On Apple mobile devices the manifest is loaded first, and
 * `chooseMiniProgramDownloadLink` then picks between its link and the public download page. The
 * chosen link also decides which set of texts appears. Because the link can change once the
 * manifest arrives, the copied state is tied to the link itself.
 */
import { useState } from 'react';
import { copyTextInMiniProgram } from '#hosts/miniProgramBridge.ts';
import { isAppleMobileDevice } from '#hosts/visitorDevice.ts';
import { useTranslation } from '#i18n/texts.ts';
import { publicPageUrl } from '#routing/newWindow.ts';
import { appRoutes } from '#routing/paths.ts';
import { Button } from '#ui/base/Button.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { CopyIcon } from '#ui/icons/icons.ts';
import { PageFrame } from '#ui/page/PageFrame.tsx';
import { PageHeader } from '#ui/page/PageHeader.tsx';
import { PublicPageShell } from '#ui/page/PublicPageShell.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { fetchDownloadManifest } from './downloadManifest.ts';
import { chooseMiniProgramDownloadLink } from './miniProgramLink.ts';

/** Texts for a link to the download page. */
const pageWords = {
  title: 'ui2.miniProgram.download.title',
  description: 'ui2.miniProgram.download.description',
  steps: [
    'ui2.miniProgram.download.step1',
    'ui2.miniProgram.download.step2',
    'ui2.miniProgram.download.step3',
  ],
  urlLabel: 'ui2.miniProgram.download.urlLabel',
  copy: 'ui2.miniProgram.download.copy',
  copied: 'ui2.miniProgram.download.copied',
} as const;

/**
 * Texts for a link to the App Store. It needs the same fields as `pageWords`, because the screen
 * reads whichever of the two applies through one variable. The second step is the same text in
 * both.
 */
const storeWords = {
  title: 'ui2.miniProgram.download.storeTitle',
  description: 'ui2.miniProgram.download.storeDescription',
  steps: [
    'ui2.miniProgram.download.storeStep1',
    'ui2.miniProgram.download.step2',
    'ui2.miniProgram.download.storeStep3',
  ],
  urlLabel: 'ui2.miniProgram.download.storeUrlLabel',
  copy: 'ui2.miniProgram.download.storeCopy',
  copied: 'ui2.miniProgram.download.storeCopied',
} as const;

/** Shows a link for the phone's browser, because a mini program can't download files. */
export function MiniProgramDownloadScreen() {
  const { t } = useTranslation();
  // `saving` drives the button's loading state while `copy` runs.
  const { saving: copying, save } = useSaving();
  // Holds the link that was copied rather than a flag, so that a later change of link resets the
  // button.
  const [copiedLink, setCopiedLink] = useState('');
  // Both values are needed: an iPad can send the user agent of a Mac, and then only the touch
  // points tell them apart.
  const { userAgent, maxTouchPoints } = navigator;
  // The manifest contains the link to the App Store, so only Apple devices load it. All others get the link to the
  // download page.
  const onApple = isAppleMobileDevice(userAgent, maxTouchPoints);
  // Until the manifest has loaded, `manifest` is undefined and the choice below falls back to the
  // download page, so there is a link to show from the first render.
  const { value: manifest } = useLoaded(onApple ? 'manifest' : undefined, fetchDownloadManifest);
  const pageLink = publicPageUrl(appRoutes.download);
  const { link, appStore } = chooseMiniProgramDownloadLink(
    pageLink,
    manifest,
    userAgent,
    maxTouchPoints,
  );
  // `appStore` depends on the host, not on the device: a TestFlight link on an iPhone still gets
  // `pageWords`.
  const words = appStore ? storeWords : pageWords;
  // If the user copies the page link and the manifest then supplies a store link, this becomes
  // false, and the button offers to copy the new link.
  const copied = copiedLink === link;

  async function copy(): Promise<void> {
    // The mini program's own way of copying comes first. `copyText` runs only if that resolves to
    // a falsy value; a rejection skips it and goes to `save`.
    const copyLink = async () => (await copyTextInMiniProgram(link)) || copyText(link);
    // The link is recorded only after `save` reports success, so a failed copy never shows the
    // copied message.
    if (await save(copyLink, t('ui2.miniProgram.download.copyFailed'))) setCopiedLink(link);
  }

  return (
    <PublicPageShell backFallback={appRoutes.home}>
      <PageFrame width="read">
        <PageHeader title={t(words.title)} description={t(words.description)} />
        <ol
          aria-label={t('ui2.miniProgram.download.steps')}
          className="grid list-decimal gap-2 pl-[1.4em] marker:text-faint"
        >
          {words.steps.map((step) => (
            <li key={step}>{t(step)}</li>
          ))}
        </ol>
        <section className="vl-card grid p-4">
          <div>
            <p className="text-xs text-muted">{t(words.urlLabel)}</p>
            <p className="select-all wrap-anywhere">{link}</p>
          </div>
          <Button size="lg" className="mt-3" loading={copying} onClick={copy}>
            <CopyIcon size={18} />
            {t(copied ? 'ui2.miniProgram.download.copyAgain' : words.copy)}
          </Button>
          <output className="text-xs text-muted not-empty:mt-3">{copied && t(words.copied)}</output>
        </section>
      </PageFrame>
    </PublicPageShell>
  );
}
