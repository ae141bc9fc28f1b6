import { Ambience } from '../../shared/Ambience.tsx';

/** Two soft lights behind the page. */
export const DoudouAmbience = () => (
  <Ambience className="vl-dd-amb">
    <span className="is-warm" />
    <span className="is-cool" />
  </Ambience>
);
