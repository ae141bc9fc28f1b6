/** Shows that an answer is still coming. */
export const StreamingDots = ({ label }: { label: string }) => (
  <output className="vl-streaming-dots" aria-label={label}>
    <span />
    <span />
    <span />
  </output>
);
