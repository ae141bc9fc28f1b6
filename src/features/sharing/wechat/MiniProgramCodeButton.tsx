/*
 * Renders a share tile that opens a sheet with the mini program code for one share token. The
 * first click sets a flag that is never reset, and this flag gives the loader its key, so nothing
 * is requested for visitors who don't click. The sheet shows a spinner or an error until the code
 * has loaded, then a panel from which the picture can be saved or copied.
 */
import { useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { shareApi } from '#models/shares/api.ts';
import type { ShareMiniProgramCode } from '#models/shares/miniProgramCode.ts';
import { errorMessage } from '#transport/failures/errorInfo.ts';
import { AsyncButton } from '#ui/base/AsyncButton.tsx';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { CopyIcon, DownloadIcon, QrCodeIcon } from '#ui/icons/icons.ts';
import { copyPicture } from '#ui/image/copyPicture.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { LoadedView } from '#ui/status/LoadedView.tsx';
import { useLoaded } from '#ui/status/useLoaded.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { ShareTile } from '../sheet/ShareTile.tsx';

function Code({ code: { imageUrl, version } }: { code: ShareMiniProgramCode }) {
  const { t } = useTranslation();
  const show = useToast();
  // The fetch is passed as a function, so it starts when copyPicture calls it. Any rejection that
  // comes out of copyPicture ends in the error toast, so the promise given to AsyncButton doesn't
  // reject for it.
  async function copy(): Promise<void> {
    try {
      await copyPicture(async () => (await fetch(imageUrl)).blob());
      show(t('common.copied'), 'success');
    } catch {
      show(t('common.copyFailed'), 'error');
    }
  }
  // Picks the extension of the saved file from the start of the address:
  // `data:image/jpeg;base64,...` gives `jpg`, while anything else is saved as `png`.
  const ending = imageUrl.startsWith('data:image/jpeg') ? 'jpg' : 'png';
  return (
    <div className="grid justify-items-center gap-4 text-center text-sm">
      <img
        src={imageUrl}
        alt={t('detail.miniProgramCodeAlt')}
        width={240}
        height={240}
        className="rounded-lg border border-line bg-white"
      />
      <div className="grid gap-1 text-balance">
        <p>{t('detail.miniProgramHint')}</p>
        {version !== 'release' && <p className="text-muted">{t('detail.miniProgramTrialHint')}</p>}
      </div>
      <div className="flex gap-2">
        <Button asChild>
          <a href={imageUrl} download={`Vorlane-小程序码.${ending}`}>
            <DownloadIcon size={16} />
            {t('detail.miniProgramSave')}
          </a>
        </Button>
        <AsyncButton variant="secondary" tooltip aria-label={t('common.copyImage')} onClick={copy}>
          <CopyIcon size={16} />
        </AsyncButton>
      </div>
    </div>
  );
}

interface MiniProgramCodeButtonProps {
  token: string;
  disabled: boolean;
}

/**
 * Shows a code that opens the shared moment in the WeChat mini program. The code is loaded when the dialog first opens.
 */
export function MiniProgramCodeButton({ token, disabled }: MiniProgramCodeButtonProps) {
  const { t } = useTranslation();
  // Closing sets this to false, but `disabled` only hides the sheet: if the tile becomes enabled
  // again while this is still true, the sheet returns.
  const [open, setOpen] = useState(false);
  const [wasOpened, setWasOpened] = useState(false);
  // The undefined key stands for nothing to load yet. Closing the sheet keeps the key at the
  // token, because only `open` is reset.
  const code = useLoaded(wasOpened ? token : undefined, () =>
    shareApi.getShareMiniProgramCode(token),
  );
  const label = t('detail.miniProgramShare');
  return (
    <>
      <ShareTile
        icon={<QrCodeIcon size={20} />}
        label={label}
        disabled={disabled}
        onClick={() => {
          setWasOpened(true);
          setOpen(true);
        }}
      />
      <FloatingSheet
        open={open && !disabled}
        onClose={() => setOpen(false)}
        title={label}
        width={360}
      >
        <LoadedView
          loaded={code}
          message={errorMessage(code.error)}
          placeholder={
            <output className="flex min-h-60 items-center justify-center gap-3 text-muted">
              <Spinner size={20} />
              {t('detail.miniProgramLoading')}
            </output>
          }
        >
          {(loaded) => <Code code={loaded} />}
        </LoadedView>
      </FloatingSheet>
    </>
  );
}
