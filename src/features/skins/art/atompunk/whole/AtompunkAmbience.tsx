import { useReducedMotion } from '#ui/environment/reducedMotion.ts';
import { Ambience } from '../../shared/Ambience.tsx';

/** The glass of an old screen before the page's ground, with a light that wanders over it. */
export const AtompunkAmbience = () => (
  <Ambience className="vl-ap-ambience">
    <span className="vl-ap-ambience__grain" />
    <span className="vl-ap-ambience__scanlines" />
    {!useReducedMotion() && <span className="vl-ap-ambience__sweep" />}
  </Ambience>
);
