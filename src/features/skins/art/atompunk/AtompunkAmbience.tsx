import { useReducedMotion } from '#ui/environment/reducedMotion.ts';

/** The glass of an old screen before the page's ground, with a light that wanders over it. */
export const AtompunkAmbience = () => (
  <span className="vl-ap-ambience" aria-hidden>
    <span className="vl-ap-ambience__grain" />
    <span className="vl-ap-ambience__scanlines" />
    {!useReducedMotion() && <span className="vl-ap-ambience__sweep" />}
  </span>
);
