/*
 * Shows one picture in a sheet, with buttons for the zoom and a region that scrolls when the
 * picture outgrows it. The zoom is a single number from 1 to 3. Both the buttons and the pinch
 * gesture change it through `keepZoom`, and the width of the picture follows from it.
 */
import { useRef, useState } from 'react';
import { formatPercent } from '#i18n/formatPercent.ts';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ZoomInIcon, ZoomOutIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { keepZoom, usePinchZoom } from './usePinchZoom.ts';

interface BriefViewerProps {
  open: boolean;
  onClose: () => void;
  address: string;
  alt: string;
  /** Width divided by height. */
  aspect: number;
  onError: () => void;
}

/**
 * Eight clicks lead from 1 to exactly 3, because multiples of 0.25 have no rounding error. The
 * comparisons that disable the buttons rely on that.
 */
const step = 0.25;

/** Shows the executive brief in a dialog, where the user can zoom in up to three times. */
export function BriefViewer({ open, onClose, address, alt, aspect, onError }: BriefViewerProps) {
  const { t } = useTranslation();
  const [zoom, setZoom] = useState(1);
  // State instead of a ref, because `usePinchZoom` can add its listeners only after a render that
  // knows the element.
  const [region, setRegion] = useState<HTMLElement | null>(null);
  const picture = useRef<HTMLImageElement>(null);
  usePinchZoom(region, picture, zoom, setZoom);
  // Greatest height of the picture at zoom 1. In a window 1000px high it is min(700px, 820px) =
  // 700px, so a picture with aspect 2 gets the width min(100%, 1400px). Zoom 2 doubles both limits
  // to min(200%, 2800px), so the picture doubles whichever limit applies.
  const wholeHeight = 'min(70dvh, 100dvh - 180px)';
  return (
    <FloatingSheet
      open={open}
      onClose={onClose}
      title={t('detail.executiveBrief')}
      height="auto"
      className="vl-executive-brief-viewer"
      headerActions={
        <div className="vl-executive-brief-zoom">
          <IconButton
            aria-label={t('settings.zoomOut')}
            disabled={zoom <= 1}
            onClick={() => setZoom(keepZoom(zoom - step))}
          >
            <ZoomOutIcon size={16} />
          </IconButton>
          <output aria-live="polite">{formatPercent(Math.round(zoom * 100))}</output>
          <IconButton
            aria-label={t('settings.zoomIn')}
            disabled={zoom >= 3}
            onClick={() => setZoom(keepZoom(zoom + step))}
          >
            <ZoomInIcon size={16} />
          </IconButton>
        </div>
      }
    >
      <section
        ref={setRegion}
        tabIndex={0}
        aria-label={t('detail.executiveBrief')}
        className="vl-executive-brief-viewport"
      >
        <img
          ref={picture}
          src={address}
          alt={alt}
          draggable={false}
          referrerPolicy="no-referrer"
          style={{ width: `min(${zoom * 100}%, ${wholeHeight} * ${zoom * aspect})` }}
          onError={onError}
        />
      </section>
    </FloatingSheet>
  );
}
