/*
 * Draws the poster that is both previewed and exported: the quote, its source, the brand and a QR
 * code. The address passes through `posterLinkTarget`, which may give a different one, and the
 * wording beside the code follows from that comparison.
 */
import type { Ref } from 'react';
import { isJapanese } from '#i18n/hanFonts.ts';
import { useTranslation } from '#i18n/texts.ts';
import { cn } from '#ui/base/cn.ts';
import { Spinner } from '#ui/base/Spinner.tsx';
import { BrandWordmark } from '#ui/brand/BrandWordmark.tsx';
import { QrCode } from '../QrCode.tsx';
import { posterPixelRatio } from './posterImage.ts';
import { posterLinkTarget } from './posterLinkTarget.ts';
import type { PosterStyle } from './posterStyles.ts';
import './poster.css';

interface QuotePosterProps {
  /**
   * Points at the outermost element, which the export uses.
   */
  ref: Ref<HTMLDivElement>;
  look: PosterStyle;
  /** Size of the quote in pixels. */
  fontSize: number;
  quote: string;
  /** Title of the quoted moment. */
  title: string;
  /** Address for the QR code. Undefined until the link has been created. */
  url?: string;
  /**
   * Matters only without an address. The spinner sits in a box of the QR code's size, so the
   * footer keeps its layout when the code appears.
   */
  loading: boolean;
}

export function QuotePoster({ ref, look, fontSize, quote, title, url, loading }: QuotePosterProps) {
  const { t } = useTranslation();
  const target = url && posterLinkTarget(url);
  // Also true while `url` is undefined, because both sides are then undefined. The poster
  // therefore shows the moment's scan hint while the link loads.
  const leadsToMoment = target === url;
  return (
    <div ref={ref} className={cn('vl-poster', isJapanese(quote) && 'vl-japanese')} data-look={look}>
      <span className="vl-poster__mark" aria-hidden>
        “
      </span>
      <blockquote className="vl-poster__quote" style={{ fontSize }}>
        {quote}
      </blockquote>
      <footer className="vl-poster__footer">
        <div className="grid min-w-0 flex-1 gap-1">
          {title && (
            <span>
              {t('quotePoster.source')} · {title}
            </span>
          )}
          <BrandWordmark className="vl-poster__brand" />
          <span>{t(leadsToMoment ? 'quotePoster.scanHint' : 'detail.imageBrandScan')}</span>
        </div>
        {target ? (
          <QrCode
            value={target}
            size={64}
            pixelRatio={posterPixelRatio}
            alt={t(leadsToMoment ? 'quotePoster.qrAlt' : 'profileShare.poster.qr')}
          />
        ) : (
          <span className="grid size-16 shrink-0 place-content-center">
            {loading && <Spinner size={20} />}
          </span>
        )}
      </footer>
    </div>
  );
}
