/** Shows that something is still coming. */
export const StreamingDots = ({ label }: { label: string }) => (
  <output className="vl-chat-dots" aria-label={label}>
    <span />
    <span />
    <span />
  </output>
);
