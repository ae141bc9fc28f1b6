import { useState } from 'react';
import { isRecorderBusy } from '#features/recorderState/phase.ts';
import { useRecorderStore } from '#features/recorderState/recorderStore.ts';
import { dismissedBundle, readyBundleOnce } from '#features/updates/readyBundle.ts';
import { applyWebBundle } from '#features/updates/webBundle.ts';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { IconButton } from '#ui/base/IconButton.tsx';
import { XIcon } from '#ui/icons/icons.ts';
import { useLoaded } from '#ui/status/useLoaded.ts';

/** Returns a newer version of this client, unless the user has postponed that version. */
async function loadOfferedBundle() {
  const bundle = await readyBundleOnce();
  return bundle?.version === dismissedBundle.read() ? null : bundle;
}

/**
 * Offers to switch to a newer version of the client that the shell has already downloaded. During a recording, the
 * offer is hidden.
 */
export function BundleReadyPrompt() {
  const { t } = useTranslation();
  const { value: bundle, replace } = useLoaded('bundle', loadOfferedBundle);
  const [applying, setApplying] = useState(false);
  const busy = useRecorderStore(isRecorderBusy);

  if (!bundle || busy) return null;

  const apply = async () => {
    setApplying(true);
    const isApplied = await applyWebBundle(bundle);
    // The mobile shell reloads the page by itself.
    if (isApplied && bundle.kind === 'desktop') location.reload();
    // The browser asks about unsaved work before the reload. If the user stays on the page, the button must work again.
    setApplying(false);
  };
  const putOff = () => {
    dismissedBundle.write(bundle.version);
    replace(null);
  };
  return (
    <output className="vl-card flex items-center gap-3 py-3 pr-3 pl-4 text-sm shadow-lg">
      <span className="min-w-0 flex-1 text-ink">
        {t('update.bundleReady', { version: bundle.version })}
      </span>
      <Button size="sm" disabled={applying} onClick={() => void apply()}>
        {t('update.bundleApply')}
      </Button>
      <IconButton
        className="size-8 text-muted hover:bg-surface hover:text-ink"
        aria-label={t('update.later')}
        onClick={putOff}
      >
        <XIcon size={16} />
      </IconButton>
    </output>
  );
}
