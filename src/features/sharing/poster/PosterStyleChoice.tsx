/*
 * Offers the poster styles as a row of toggle buttons, with a hint for the chosen one below. It
 * keeps no state: a click passes the style to `onChoose`, and the mark moves once the parent sends
 * it back as `chosen`. Every entry in `posterStyles` needs a name and a hint among the texts,
 * since both keys are built from it.
 */
import { useTranslation } from '#i18n/texts.ts';
import { CheckIcon } from '#ui/icons/icons.ts';
import { posterStyles, type PosterStyle } from './posterStyles.ts';

interface PosterStyleChoiceProps {
  chosen: PosterStyle;
  /**
   * Applied to the fieldset, which blocks all the buttons inside it at once.
   */
  disabled: boolean;
  onChoose: (look: PosterStyle) => void;
}

export function PosterStyleChoice({ chosen, disabled, onChoose }: PosterStyleChoiceProps) {
  const { t } = useTranslation();
  return (
    <fieldset disabled={disabled} className="grid min-w-0 gap-2">
      <legend className="vl-label mb-2">{t('quotePoster.chooseStyle')}</legend>
      <div className="grid grid-cols-4 gap-2">
        {posterStyles.map((look) => (
          <button
            key={look}
            type="button"
            aria-pressed={look === chosen}
            className="vl-poster-choice"
            onClick={() => onChoose(look)}
          >
            <span className="vl-poster vl-poster--swatch" data-look={look} aria-hidden>
              <span className="vl-poster__mark">“</span>
              <span className="vl-poster__line" />
              <span className="vl-poster__line w-3/5" />
              {look === chosen && <CheckIcon size={14} className="vl-poster-choice__check" />}
            </span>
            <span>{t(`quotePoster.styles.${look}`)}</span>
          </button>
        ))}
      </div>
      <p className="text-xs text-muted">{t(`quotePoster.styleHints.${chosen}`)}</p>
    </fieldset>
  );
}
