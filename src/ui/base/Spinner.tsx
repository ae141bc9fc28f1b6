/** A turning circle in the colour of the surrounding text. */
export function Spinner({ size = 20 }: { size?: number }) {
  return (
    <svg
      className="shrink-0 animate-spin"
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      aria-hidden="true"
    >
      <circle cx="12" cy="12" r="10" stroke="currentColor" strokeWidth="4" opacity="0.25" />
      <path d="M4 12a8 8 0 0 1 8-8V0C5.4 0 0 5.4 0 12z" fill="currentColor" opacity="0.75" />
    </svg>
  );
}
