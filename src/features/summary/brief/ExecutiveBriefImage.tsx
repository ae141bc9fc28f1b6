/*
 * Shows the picture as a button that opens it in `BriefViewer`. Both use the same address, which
 * is built once for each brief. After the browser has loaded the preview, it also has to decode
 * it; only then is the true aspect ratio stored and `onReady` called. A failure in the preview or
 * in the viewer ends in `onError`.
 */
import { type SyntheticEvent, useMemo, useState } from 'react';
import { dataAddress } from '#hosts/base64.ts';
import { useTranslation } from '#i18n/texts.ts';
import type { ExecutiveBrief } from '#models/summary/executiveBrief.ts';
import { BriefViewer } from './BriefViewer.tsx';

interface ExecutiveBriefImageProps {
  brief: ExecutiveBrief;
  /** Called when the picture is ready to be shown. */
  onReady: () => void;
  onError: () => void;
}

const addressOf = ({ image, content_type }: ExecutiveBrief): string =>
  'download_url' in image ? image.download_url : dataAddress(image.inline_content, content_type);

/** Shows a preview of the picture, which opens the full picture in a dialog. */
export function ExecutiveBriefImage({ brief, onReady, onError }: ExecutiveBriefImageProps) {
  const { t } = useTranslation();
  // An inline picture is turned into a data address as a whole, so this is done again only for a
  // new brief.
  const address = useMemo(() => addressOf(brief), [brief]);
  // The declared size serves until the picture is decoded: 400 by 200 gives 2. After that, the
  // real size of the file counts.
  const [aspect, setAspect] = useState(brief.width / brief.height);
  const [viewer, setViewer] = useState({ openings: 0, isOpen: false });
  const alt = brief.alt_text || t('detail.executiveBrief');

  // Takes the image out of the event right away, because React clears `currentTarget` once the
  // handler has returned at its first `await`.
  async function showWhenDecoded({ currentTarget: image }: SyntheticEvent<HTMLImageElement>) {
    try {
      await image.decode();
    } catch {
      // Decoding can also be cut short because the image has left the page, for example when the
      // section is folded. That says nothing about the picture, so it isn't reported.
      if (image.isConnected) onError();
      return;
    }
    if (!image.isConnected) return;
    // With a height of 0 the division would give no usable ratio, so the earlier one stays.
    if (image.naturalHeight > 0) setAspect(image.naturalWidth / image.naturalHeight);
    onReady();
  }

  return (
    <>
      <button
        type="button"
        className="vl-executive-brief-preview"
        aria-label={`${t('detail.executiveBrief')} · ${t('settings.zoomIn')}`}
        aria-haspopup="dialog"
        onClick={() => setViewer({ openings: viewer.openings + 1, isOpen: true })}
      >
        <img
          src={address}
          width={brief.width}
          height={brief.height}
          alt={alt}
          referrerPolicy="no-referrer"
          className="vl-executive-brief-image"
          onLoad={showWhenDecoded}
          onError={onError}
        />
      </button>
      <BriefViewer
        // A new key resets the zoom each time the dialog opens.
        key={viewer.openings}
        open={viewer.isOpen}
        onClose={() => setViewer({ ...viewer, isOpen: false })}
        address={address}
        alt={alt}
        aspect={aspect}
        onError={onError}
      />
    </>
  );
}
