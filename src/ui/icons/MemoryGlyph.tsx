/** An icon for statements that can be traced back to the words of a recording. */
export function MemoryGlyph({ size = 16 }: { size?: number }) {
  return (
    <svg
      className="lucide shrink-0"
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      stroke="currentColor"
      strokeWidth="2"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      <path d="M20 11.5a8 8 0 0 1-11.6 7.1L4 20l1.4-4.4A8 8 0 1 1 20 11.5Z" />
      <path d="M12 8v3.5l2.4 1.6" />
    </svg>
  );
}
