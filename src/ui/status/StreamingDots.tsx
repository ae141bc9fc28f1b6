/** Three animated dots, shown while an answer is still arriving. */
export const StreamingDots = ({ label }: { label: string }) => (
  <output className="vl-streaming-dots" aria-label={label}>
    <span />
    <span />
    <span />
  </output>
);
