/*
 * Lets the user style a quote as a poster, previews it and exports it. The sheet owns the design
 * and mounts the studio while it is open. The studio gets a link, passes its address to the poster
 * for the QR code and its token to the export, and hands the poster's element to the export as
 * well. Style and size changes travel up through `onDesign` and come back as props.
 */
import { useId, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { Range } from '#ui/common/Range.tsx';
import { DownloadIcon, Share2Icon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { LoadFailedView } from '#ui/status/LoadFailedView.tsx';
import { PosterStyleChoice } from './poster/PosterStyleChoice.tsx';
import type { PosterStyle } from './poster/posterStyles.ts';
import { QuotePoster } from './poster/QuotePoster.tsx';
import { canSharePosters, usePosterExport } from './poster/usePosterExport.ts';
import { usePosterLink } from './poster/usePosterLink.ts';

interface QuotePosterSheetProps {
  open: boolean;
  onClose: () => void;
  momentId: number;
  /** Title of the moment. */
  title: string;
  /**
   * An empty quote keeps the sheet closed, even when `open` is true.
   */
  quote: string;
  /** Address for the QR code. If undefined, a new link to the moment is created. */
  presetShareUrl?: string;
}

/**
 * Kept by the sheet and not by the studio, so the choices survive closing and opening again while
 * the sheet itself stays mounted.
 */
interface Design {
  look: PosterStyle;
  fontSize: number;
}

interface StudioProps extends Omit<QuotePosterSheetProps, 'open' | 'onClose'> {
  design: Design;
  /**
   * Takes just the changed fields. For example, `{ fontSize: 24 }` is merged over the current
   * design and leaves `look` as it was.
   */
  onDesign: (change: Partial<Design>) => void;
}

function Studio({ momentId, title, quote, presetShareUrl, design, onDesign }: StudioProps) {
  const { t } = useTranslation();
  const sizeId = useId();
  // Shared by the preview and the export, so the exported element is the one that the user sees.
  const poster = useRef<HTMLDivElement>(null);
  const link = usePosterLink(momentId, quote, presetShareUrl);
  // Both are undefined until the link has loaded, and also when loading failed. The poster then
  // shows no QR code.
  const { url, token } = link.value ?? {};
  const { working, save, share } = usePosterExport({
    element: poster,
    momentId,
    title,
    quote,
    token,
  });
  const { look, fontSize } = design;
  // Locks the style and size controls during an export, so the poster's design can't change
  // halfway through.
  const isBusy = working !== undefined;
  // An export needs the address, as the poster would otherwise lack its QR code. The buttons
  // exempt their own action: while `working` is 'save', this is true, yet the save button shows
  // its loading state without being disabled, and the share button is disabled.
  const cannotExport = isBusy || link.loading || !url;
  return (
    <div className="vl-poster-studio">
      <QuotePoster
        ref={poster}
        look={look}
        fontSize={fontSize}
        quote={quote}
        title={title}
        url={url}
        loading={link.loading}
      />
      <div className="grid content-start gap-5">
        <PosterStyleChoice
          chosen={look}
          disabled={isBusy}
          onChoose={(chosen) => onDesign({ look: chosen })}
        />
        <div className="grid gap-2">
          <label htmlFor={sizeId} className="vl-label flex justify-between">
            {t('quotePoster.fontSize')}
            <span className="text-muted">{fontSize}px</span>
          </label>
          <Range
            id={sizeId}
            min={16}
            max={30}
            value={fontSize}
            disabled={isBusy}
            onChange={({ target }) => onDesign({ fontSize: target.valueAsNumber })}
          />
        </div>
        {link.error !== undefined && (
          <LoadFailedView
            variant="inline"
            message={t('quotePoster.linkFailed')}
            cause={link.error}
            onRetry={link.reload}
          />
        )}
        <div className="vl-poster-studio__actions">
          <Button
            loading={working === 'save'}
            disabled={cannotExport && working !== 'save'}
            onClick={() => void save()}
          >
            <DownloadIcon size={16} />
            {t('quotePoster.save')}
          </Button>
          {canSharePosters() && (
            <Button
              variant="secondary"
              loading={working === 'share'}
              disabled={cannotExport && working !== 'share'}
              onClick={() => void share()}
            >
              <Share2Icon size={16} />
              {t('quotePoster.share')}
            </Button>
          )}
        </div>
      </div>
    </div>
  );
}

/** Shows a dialog that turns a quote from a moment into a picture, to save or to share. */
export function QuotePosterSheet({ open, onClose, ...quoted }: QuotePosterSheetProps) {
  const { t } = useTranslation();
  // The starting size must stay within the slider's range of 16 to 30.
  const [design, setDesign] = useState<Design>({ look: 'default', fontSize: 20 });
  // Also decides whether the studio is mounted, so its link hook doesn't run while the sheet is
  // closed.
  const isOpen = open && quoted.quote !== '';
  return (
    <FloatingSheet
      open={isOpen}
      onClose={onClose}
      title={t('quotePoster.title')}
      width="min(50rem, 100%)"
      className="vl-poster-sheet"
    >
      {isOpen && (
        <Studio
          {...quoted}
          design={design}
          onDesign={(change) => setDesign((before) => ({ ...before, ...change }))}
        />
      )}
    </FloatingSheet>
  );
}
