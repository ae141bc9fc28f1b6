import { useState } from 'react';
import { saveFile } from '#hosts/fileDownload.ts';
import { momentAssetsApi } from '#records/assets/api.ts';
import { sanitizeFileName } from '#records/export/textDocument.ts';
import { useTranslation } from '#texts/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { CopyIcon, DownloadIcon } from '#ui/icons/icons.ts';
import { copyPicture } from '#ui/image/copyPicture.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { useErrorToast } from '#ui/toast/useErrorToast.ts';
import { useSaving } from '#ui/toast/useSaving.ts';
import { useToast } from '#ui/toast/useToast.ts';
import { readConferencePosterUrl } from '../guests/posterUrl.ts';
import { renderConferenceQr } from './conferenceQr.ts';
import type { ConferenceShareMenuProps } from './ConferenceShareMenu.tsx';
import { toPngBlob } from './posterCanvas.ts';
import { PosterBackground } from './PosterBackground.tsx';
import { PosterCrop } from './PosterCrop.tsx';
import { PosterPreview } from './PosterPreview.tsx';
import { useConferencePoster } from './useConferencePoster.ts';
import './sharing.css';

interface ConferenceShareSheetProps extends ConferenceShareMenuProps {
  onClose: () => void;
}

/** Tells of what was copied, and of what could not be. */
function useCopying() {
  const { t } = useTranslation();
  const toast = useToast();
  const report = useErrorToast();
  return async (copy: () => Promise<void>, refusal: string) => {
    try {
      await copy();
      toast(t('common.copied'), 'success');
    } catch (failure) {
      report(failure, undefined, { message: refusal });
    }
  };
}

/** A conference as a link, a code and a poster, each to take along. */
export function ConferenceShareSheet({
  conference,
  disabled = false,
  onSavePoster,
  onClose,
}: ConferenceShareSheetProps) {
  const { t } = useTranslation();
  const toast = useToast();
  const copy = useCopying();
  const { saving, save } = useSaving();
  const [picked, setPicked] = useState<File>();
  const [isRefused, setRefused] = useState(false);
  const [isBackgroundLost, setBackgroundLost] = useState(false);

  const { name, description, location, organizer_display_name, status } = conference;
  const known = readConferencePosterUrl(description);
  /** What was saved a moment ago, until the description tells it. */
  const [saved, setSaved] = useState({ description, address: known });
  const posterUrl = saved.description === description ? saved.address : known;

  const { link, says, background, poster, codes } = useConferencePoster(conference, posterUrl);
  const png = poster.value;
  const fileStem = sanitizeFileName(name);
  const isLost = poster.error !== undefined || codes.error !== undefined || isBackgroundLost;
  const drawCode = async () => toPngBlob(await renderConferenceQr(link, background));
  const imageRefusal = t('conference.sharing.imageCopyFailed');

  const savePoster = (picture?: File) =>
    save(async () => {
      const address = picture
        ? (await momentAssetsApi.uploadMomentAsset(picture, 'image')).uri
        : '';
      if (!(await onSavePoster!(address))) return;
      setSaved({ description, address });
      setPicked(undefined);
      toast(t('conference.sharing.saved'), 'success');
    }, t('conference.sharing.saveFailed'));

  const title = t('conference.sharing.title');
  return (
    <FloatingSheet
      open
      title={
        <>
          {title}
          <small className="block text-sm font-normal text-muted">{name}</small>
        </>
      }
      width={picked ? 560 : 880}
      closeOnBackdrop={!saving}
      onClose={() => saving || onClose()}
    >
      {picked ? (
        <PosterCrop
          key={`${picked.name} ${picked.lastModified} ${picked.size}`}
          file={picked}
          saving={saving}
          onCancel={() => setPicked(undefined)}
          onSave={savePoster}
        />
      ) : (
        <div className="vl-conference-share">
          <section className="grid content-start gap-3">
            <h3 className="flex items-baseline justify-between gap-3 text-sm font-semibold">
              {t('conference.sharing.artwork')}
              <small className="text-xs font-normal text-faint">
                {t('conference.sharing.posterSize')}
              </small>
            </h3>
            <PosterPreview
              says={says}
              background={background}
              code={codes.value?.poster}
              onBackgroundError={() => setBackgroundLost(true)}
            />
            <p className="text-xs text-muted">{t('conference.sharing.posterHint')}</p>
            <div className="flex flex-wrap gap-2">
              <Button
                size="sm"
                disabled={!png || saving}
                onClick={() => void copy(() => copyPicture(async () => png!), imageRefusal)}
              >
                <CopyIcon size={14} />
                {t('conference.sharing.copyPoster')}
              </Button>
              <Button
                variant="secondary"
                size="sm"
                disabled={!png || saving}
                onClick={() =>
                  void save(
                    () => saveFile(png!, `${fileStem}-poster.png`),
                    t('conference.sharing.renderFailed'),
                  )
                }
              >
                <DownloadIcon size={14} />
                {t('conference.sharing.downloadPoster')}
              </Button>
            </div>
          </section>
          <section className="grid content-start gap-4">
            <div className="grid gap-0.5">
              <span className="text-xs font-medium text-accent">
                {t('conference.sharing.invitation')}
              </span>
              <b className="text-base font-semibold text-pretty">{name}</b>
              {[says.dates, location, organizer_display_name].filter(Boolean).map((fact) => (
                <span key={fact} className="text-sm text-muted">
                  {fact}
                </span>
              ))}
            </div>
            {status !== 'published' && (
              <p className="rounded-md bg-surface px-3 py-2 text-sm">
                {t('conference.sharing.draftHint')}
              </p>
            )}
            <div className="flex items-center gap-4">
              <span className="vl-conference-share__code">
                {codes.value ? (
                  <img src={codes.value.link} alt={t('conference.sharing.scan')} />
                ) : (
                  <Spinner size={20} />
                )}
              </span>
              <div className="grid gap-1">
                <h3 className="text-sm font-semibold">{t('conference.sharing.scan')}</h3>
                <p className="text-xs text-pretty text-muted">{t('conference.sharing.qrHint')}</p>
              </div>
            </div>
            <div className="flex flex-wrap gap-2">
              <Button
                variant="secondary"
                size="sm"
                disabled={!codes.value}
                onClick={() => void copy(() => copyPicture(drawCode), imageRefusal)}
              >
                <CopyIcon size={14} />
                {t('conference.sharing.copyQr')}
              </Button>
              <Button
                variant="secondary"
                size="sm"
                disabled={!codes.value}
                onClick={() =>
                  void save(
                    async () => saveFile(await drawCode(), `${fileStem}-qr.png`),
                    t('conference.sharing.renderFailed'),
                  )
                }
              >
                <DownloadIcon size={14} />
                {t('conference.sharing.downloadQr')}
              </Button>
            </div>
            <div className="flex gap-2">
              <input
                readOnly
                value={link}
                aria-label={t('conference.sharing.link')}
                className="vl-input min-w-0 flex-1 text-sm"
                onFocus={({ target }) => target.select()}
              />
              <Button
                size="sm"
                className="h-auto"
                onClick={() => void copy(() => copyText(link), t('common.copyFailed'))}
              >
                {t('conference.sharing.copy')}
              </Button>
            </div>
          </section>
          {(isLost || isRefused) && (
            <ErrorNotice
              className="col-span-full"
              message={t(
                isRefused ? 'conference.sharing.invalidImage' : 'conference.sharing.renderFailed',
              )}
            />
          )}
          {onSavePoster && (
            <PosterBackground
              hasOwn={posterUrl !== ''}
              disabled={disabled}
              saving={saving}
              onPick={(file) => {
                setRefused(file === undefined);
                setPicked(file);
              }}
              onReset={() => void savePoster()}
            />
          )}
        </div>
      )}
    </FloatingSheet>
  );
}
