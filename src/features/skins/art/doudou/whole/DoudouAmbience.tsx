import { Ambience } from '../../shared/Ambience.tsx';

/** Draws two soft lights and a pattern of paw prints behind the page. */
export const DoudouAmbience = () => (
  <Ambience className="vl-dd-amb">
    <span className="is-warm" />
    <span className="is-cool" />
  </Ambience>
);
