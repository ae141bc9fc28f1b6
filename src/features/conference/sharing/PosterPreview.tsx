/*
 * Lays the poster out as HTML: the texts, the code and the brand line are elements beside a
 * background image. It holds no state and loads nothing on its own, so it changes only with its
 * props and the language.
 */
import { useTranslation } from '#texts/texts.ts';
import { BrandWordmark } from '#ui/brand/BrandWordmark.tsx';
import { type ConferencePoster, posterInvitation } from './renderPoster.ts';

interface PosterPreviewProps {
  says: ConferencePoster;
  background: string;
  /** The picture of its code, once it is drawn. */
  code?: string;
  /**
   * Called when the browser can't load `background`. The preview shows no substitute itself, so
   * the parent decides what follows.
   */
  onBackgroundError: () => void;
}

/** The poster as it will look. */
export function PosterPreview({ says, background, code, onBackgroundError }: PosterPreviewProps) {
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
        <strong>{says.title}</strong>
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
