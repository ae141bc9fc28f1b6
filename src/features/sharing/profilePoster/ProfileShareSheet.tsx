/*
 * Previews the profile poster at a reduced size and lets the user adjust, save or share it. The
 * sheet owns the design and passes it to the studio, which combines it with the available content
 * to decide what the poster shows. The export draws the very element in the preview, so what the
 * user sees is what is saved. The studio exists only while the sheet is open.
 */
import { useId, useRef, useState } from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { Button } from '#ui/base/Button.tsx';
import { bringIntoView } from '#ui/geometry/bringIntoView.ts';
import { useElementWidth } from '#ui/geometry/useElementWidth.ts';
import { DownloadIcon, Share2Icon, SlidersHorizontalIcon } from '#ui/icons/icons.ts';
import { FloatingSheet } from '#ui/sheet/FloatingSheet.tsx';
import { monthStamp, partsOf, type Portrait, type PortraitPart } from './portrait.ts';
import { PortraitSettings } from './PortraitSettings.tsx';
import { ProfilePoster, type ProfilePosterStyle } from './ProfilePoster.tsx';
import { useProfilePosterExport } from './useProfilePosterExport.ts';

interface ProfileShareSheetProps extends Portrait {
  open: boolean;
  onClose: () => void;
  /** Text at the top of the poster. By default the current month. */
  stamp?: string;
  /**
   * Called after the picture has been shared, not after it has been saved.
   */
  onShared?: () => void;
}

/**
 * Must equal the size in `useProfilePosterExport`, or the poster would not fill the exported
 * picture exactly.
 */
const [width, height] = [1080, 1920];
/**
 * Limits the preview to 270 by 480 pixels on wide screens.
 */
const largestScale = 0.25;

interface Design {
  chosen: Record<PortraitPart, boolean>;
  look: ProfilePosterStyle;
  /** Whether the settings are visible. */
  isChoosing: boolean;
}

/**
 * Keywords start switched off. The other parts start switched on, but still appear only if the
 * profile has content for them.
 */
const firstDesign: Design = {
  chosen: { start: true, convo: true, focus: true, words: false },
  look: 'fresh',
  isChoosing: false,
};

interface PortraitStudioProps extends Omit<ProfileShareSheetProps, 'open' | 'onClose'> {
  design: Design;
  /**
   * The change is merged one level deep, so a new `chosen` must contain all four parts and not
   * just the one that changed.
   */
  onDesign: (change: Partial<Design>) => void;
}

function PortraitStudio({
  onShared,
  stamp = monthStamp(),
  design: { chosen, look, isChoosing },
  onDesign,
  ...portrait
}: PortraitStudioProps) {
  const { t } = useTranslation();
  const settingsId = useId();
  // Points to the poster itself and not to the scaled box around it. The transform is on the
  // parent, so it doesn't shrink the exported picture.
  const poster = useRef<HTMLDivElement>(null);
  const [frame, frameWidth] = useElementWidth();
  const { working, canShare, save, share } = useProfilePosterExport(
    poster,
    portrait.name,
    onShared,
  );

  const available = partsOf(portrait);
  // A part needs both content and the user's consent. This also keeps the promise to
  // `ProfilePoster` that `startingPoint` is set whenever `start` is shown.
  const shown = {
    start: available.start && chosen.start,
    convo: available.convo && chosen.convo,
    focus: available.focus && chosen.focus,
    words: available.words && chosen.words,
  };
  // Fits the poster to the frame: a frame of 216 pixels gives 0.2 and a preview of 216 by 384.
  // Until the frame has been measured its width is 0, and the full width stands in for it, which
  // gives the largest scale instead of an invisible preview. A transform doesn't change the space
  // an element takes up, so the outer box gets the scaled size explicitly.
  const scale = Math.min(largestScale, (frameWidth || width) / width);
  return (
    <div className="grid grid-cols-1 gap-5">
      <p className="text-sm text-muted">{t('profileShare.poster.subtitle')}</p>
      <section ref={frame} aria-label={t('profileShare.poster.preview')}>
        <div
          className="vl-portrait-preview"
          style={{ width: width * scale, height: height * scale }}
        >
          <div style={{ transform: `scale(${scale})`, transformOrigin: '0 0' }}>
            <ProfilePoster ref={poster} {...portrait} look={look} shown={shown} stamp={stamp} />
          </div>
        </div>
      </section>
      <Button
        variant="ghost"
        className="px-2"
        aria-expanded={isChoosing}
        aria-controls={settingsId}
        onClick={() => onDesign({ isChoosing: !isChoosing })}
      >
        <SlidersHorizontalIcon size={16} />
        {t(isChoosing ? 'common.done' : 'profileShare.poster.customize')}
      </Button>
      {isChoosing && (
        <div id={settingsId} ref={bringIntoView}>
          <PortraitSettings
            available={available}
            chosen={chosen}
            onChoose={(part, on) => onDesign({ chosen: { ...chosen, [part]: on } })}
            look={look}
            onLook={(look) => onDesign({ look })}
          />
        </div>
      )}
      <div className="vl-sheet-foot grid auto-cols-fr grid-flow-col gap-2">
        <Button
          loading={working === 'save'}
          disabled={working === 'share'}
          onClick={() => void save()}
        >
          <DownloadIcon size={16} />
          {t('profileShare.save')}
        </Button>
        {canShare && (
          <Button
            variant="secondary"
            loading={working === 'share'}
            disabled={working === 'save'}
            onClick={() => void share()}
          >
            <Share2Icon size={16} />
            {t('profileShare.share')}
          </Button>
        )}
      </div>
    </div>
  );
}

/** Shows a dialog in which users save or share their profile as a picture. */
export function ProfileShareSheet({ open, onClose, ...portrait }: ProfileShareSheetProps) {
  const { t } = useTranslation();
  // Kept here and not in the studio, which unmounts on closing. The user's choices are therefore
  // still there when the sheet opens again.
  const [design, setDesign] = useState(firstDesign);
  return (
    <FloatingSheet open={open} onClose={onClose} title={t('profileShare.open')} width={480}>
      {open && (
        <PortraitStudio
          {...portrait}
          design={design}
          onDesign={(change) => setDesign((before) => ({ ...before, ...change }))}
        />
      )}
    </FloatingSheet>
  );
}
