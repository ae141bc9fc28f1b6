import './restWhileAway.css';

/** Goes to what surrounds moving pictures: they stand still while nobody can see them. */
export function restWhileAway(surrounding: HTMLElement): () => void {
  const observer = new IntersectionObserver((entries) => {
    surrounding.toggleAttribute('data-away', !entries.at(-1)!.isIntersecting);
  });
  observer.observe(surrounding);
  return () => observer.disconnect();
}
