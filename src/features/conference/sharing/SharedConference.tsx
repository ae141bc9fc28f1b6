/*
 * Joins the drawn pictures of a conference with the actions on them. `useConferencePoster`
 * supplies the link, the texts, the background in use, the PNG of the poster and two QR codes. The
 * preview is built from HTML with the same texts and background, while the poster's buttons hand
 * out the PNG. Copying and saving run through `useCopyAndSave`, which turns a thrown error into a
 * message. Failures of drawing or of the preview's background end in one notice below both
 * sections.
 */
import { useState } from 'react';
import { saveFile } from '#hosts/fileDownload.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ConferenceRecord } from '#models/conferences/conference.ts';
import { sanitizeFileName } from '#models/export/textDocument.ts';
import { Button } from '#ui/base/Button.tsx';
import { Spinner } from '#ui/base/Spinner.tsx';
import { BrandWordmark } from '#ui/brand/BrandWordmark.tsx';
import { copyText } from '#ui/environment/copyText.ts';
import { copyPicture } from '#ui/image/copyPicture.ts';
import { ErrorNotice } from '#ui/status/ErrorNotice.tsx';
import { renderConferenceQr } from './conferenceQr.ts';
import { toPngBlob } from './posterCanvas.ts';
import { PosterDownloadButtons } from './PosterDownloadButtons.tsx';
import { type ConferencePoster, posterInvitation, posterTitleFont } from './renderPoster.ts';
import { useConferencePoster } from './useConferencePoster.ts';
import { useCopyAndSave } from './useCopyAndSave.ts';

interface PosterPreviewProps {
  says: ConferencePoster;
  /**
   * Background of the poster that was drawn last, or the default one until the first drawing is
   * done. It can therefore differ from the background that the organizers wanted.
   */
  background: string;
  /** Address of the QR code's picture. Undefined until the code has been drawn. */
  code?: string;
  /**
   * Reports that the `<img>` of the preview failed. This is separate from the loading done for the
   * PNG, which has its own request and its own fallback.
   */
  onBackgroundError: () => void;
}

/**
 * Mirrors in HTML what `renderConferencePoster` paints on a canvas, so a change to the texts or
 * their order has to be made in both places. The title takes its font from `posterTitleFont` in
 * both, which keeps the typeface the same.
 */
function PosterPreview({ says, background, code, onBackgroundError }: PosterPreviewProps) {
  const { t } = useTranslation();
  return (
    <figure
      aria-label={t('conference.sharing.posterAlt', { title: says.title })}
      className="vl-conference-poster"
    >
      <img src={background} alt="" onError={onBackgroundError} />
      <div className="vl-conference-poster__text">
        <b>{says.organizer || 'Vorlane'}</b>
        <small>{posterInvitation}</small>
        <strong style={{ fontFamily: posterTitleFont(says.title) }}>{says.title}</strong>
        <i aria-hidden />
        <span>{says.dates}</span>
        <span>{says.location}</span>
      </div>
      {code && (
        <div className="vl-conference-poster__code">
          <img src={code} alt="" />
          {says.scanLabel}
        </div>
      )}
      <span className="vl-conference-poster__brand">
        Powered by <BrandWordmark />
      </span>
    </figure>
  );
}

interface SharedConferenceProps {
  conference: ConferenceRecord;
  /** Background that the organizers have chosen for the poster, or an empty string. */
  posterUrl: string;
  /**
   * Blocks the two buttons of the poster. The buttons of the QR code wait only for `codes.value`,
   * and the link can be copied at any time.
   */
  disabled: boolean;
}

/** Shows the poster, the QR code and the link of a conference, with buttons for copying and saving. */
export function SharedConference({ conference, posterUrl, disabled }: SharedConferenceProps) {
  const { t } = useTranslation();
  // `copy` shows a success message after the work is done, while `save` reports only failures.
  // Both catch what the work throws, so the handlers below need no error handling of their own.
  const { copy, save } = useCopyAndSave();
  const { name, location, organizer_display_name, status } = conference;
  // `link` is the public address of the conference, shown in the text field and contained in the
  // separate QR code. The code on the poster contains `says.link`, which may be another address,
  // so the two pictures in `codes.value` aren't interchangeable.
  const { link, says, background, poster, codes } = useConferencePoster(conference, posterUrl);
  // Keeps the address that failed instead of a flag, so the error disappears by itself when
  // another background comes into use. If `/a.png` fails and `background` later becomes `/b.png`,
  // the comparison below is false again. The initial `undefined` never equals a background, which
  // is a string.
  const [lostBackground, setLostBackground] = useState<string>();
  const isLost =
    poster.error !== undefined || codes.error !== undefined || lostBackground === background;
  // Undefined while there is no finished poster. The poster's buttons are disabled in that case,
  // and the `png!` in their handlers relies on it.
  const png = poster.value;
  // Draws the separate QR code again for each copy or save, at the default width of 512 pixels.
  // Because it is called inside the work given to `copy` and `save`, a failed drawing is reported
  // like a failed copy.
  const drawCode = async () => toPngBlob(await renderConferenceQr(link, background));
  // The endings `-poster.png` and `-qr.png` are added later, which keeps the two downloads of one
  // conference apart.
  const fileName = sanitizeFileName(name);
  // Messages for both pictures. Copying the link uses a message of its own.
  const refusal = {
    copy: t('conference.sharing.imageCopyFailed'),
    save: t('conference.sharing.renderFailed'),
  };

  return (
    <div className="vl-conference-share">
      <section>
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
          onBackgroundError={() => setLostBackground(background)}
        />
        <p className="text-xs text-muted">{t('conference.sharing.posterHint')}</p>
        <PosterDownloadButtons
          copyLabel={t('conference.sharing.copyPoster')}
          saveLabel={t('conference.sharing.downloadPoster')}
          disabled={!png || disabled}
          onCopy={() => copy(() => copyPicture(async () => png!), refusal.copy)}
          onSave={() => save(() => saveFile(png!, `${fileName}-poster.png`), refusal.save)}
        />
      </section>
      <section>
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
        <PosterDownloadButtons
          copyLabel={t('conference.sharing.copyQr')}
          saveLabel={t('conference.sharing.downloadQr')}
          disabled={!codes.value}
          onCopy={() => copy(() => copyPicture(drawCode), refusal.copy)}
          onSave={() =>
            save(async () => saveFile(await drawCode(), `${fileName}-qr.png`), refusal.save)
          }
        />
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
      {isLost && (
        <ErrorNotice className="col-span-full" message={t('conference.sharing.renderFailed')} />
      )}
    </div>
  );
}
