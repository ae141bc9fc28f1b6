/** Two soft lights behind the page. */
export const DoudouAmbience = () => (
  <span className="vl-dd-amb" aria-hidden>
    <span className="is-warm" />
    <span className="is-cool" />
  </span>
);
