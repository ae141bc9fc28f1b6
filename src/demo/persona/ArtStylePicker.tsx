/*
 * Renders one toggle button for each art style and the note of the chosen one above them. The
 * parent holds the choice: a click only reports the style, and the pressed button follows from
 * `style`. The pictures are keyed by the persona, so another persona gets new image elements
 * instead of showing the old picture until the new one has loaded.
 */
import { useChosenInView } from '#ui/list/useChosenInView.ts';
import { type PersonaArtStyle, personaArtStyles, personaImagePath } from './personaArt.ts';
import type { PersonaType } from './personaTypes.ts';

interface ArtStylePickerProps {
  /**
   * Must occur in `personaArtStyles`, because its note is looked up without a fallback.
   */
  style: PersonaArtStyle;
  onChange: (style: PersonaArtStyle) => void;
  /** The persona to show in every style. */
  type: PersonaType;
}

/** Shows all art styles, each with a picture of the same persona. */
export function ArtStylePicker({ style, onChange, type }: ArtStylePickerProps) {
  // The hook gets the chosen style, and its ref belongs on the element that contains the buttons.
  const list = useChosenInView<HTMLFieldSetElement>(style);
  return (
    <section aria-label="角色画风" lang="zh-CN" className="grid content-start gap-4">
      <div className="grid gap-1">
        <p className="text-xs font-medium text-muted">角色画风</p>
        <p className="text-sm text-pretty" aria-live="polite">
          {personaArtStyles.find(({ value }) => value === style)!.note}
        </p>
      </div>
      <fieldset ref={list} aria-label="选择画风" className="vl-persona-styles">
        {personaArtStyles.map(({ value, label }) => (
          <button
            key={value}
            type="button"
            className="vl-persona-type"
            aria-pressed={value === style}
            onClick={() => onChange(value)}
          >
            <img
              key={type.code}
              src={personaImagePath(value, type)}
              alt=""
              draggable={false}
              className="aspect-square w-full object-contain"
            />
            {label}
          </button>
        ))}
      </fieldset>
    </section>
  );
}
