/*
 * Turns touches with two fingers into a zoom and a scroll position. The start of a pinch records
 * the distance, the zoom and the point of the picture between the fingers. Each move computes the
 * new zoom from that record and notes where the point belongs on the screen. Once React has
 * applied the new size, a layout effect scrolls the point there.
 */
import { type RefObject, useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { clamp } from '#base/clamp.ts';

/** A point in the picture, as fractions of its width and height. */
interface Place {
  x: number;
  y: number;
}

/**
 * State at the start of the gesture. Moves are measured against it and not against the previous
 * move, so rounding and limits don't add up.
 */
interface Pinch {
  distance: number;
  zoom: number;
  place: Place;
}

export const keepZoom = (zoom: number): number => clamp(zoom, 1, 3);

/**
 * Needs at least two touches. The callers check for exactly two first.
 */
const pointsOf = ([one, other]: TouchList): [Touch, Touch] => [one!, other!];

function distanceOf(touches: TouchList): number {
  const [one, other] = pointsOf(touches);
  return Math.hypot(one.clientX - other.clientX, one.clientY - other.clientY);
}

function middleOf(touches: TouchList): Place {
  const [one, other] = pointsOf(touches);
  return { x: (one.clientX + other.clientX) / 2, y: (one.clientY + other.clientY) / 2 };
}

/**
 * Lets the user zoom a picture in a scrolling region with two fingers. The point between the fingers stays in its
 * place.
 */
export function usePinchZoom(
  region: HTMLElement | null,
  picture: RefObject<HTMLElement | null>,
  zoom: number,
  setZoom: (zoom: number) => void,
): void {
  const pinch = useRef<Pinch>(undefined);
  // Hands the point of the picture and its target on the screen from a move to the layout effect,
  // which can scroll only after the picture has its new size.
  const grip = useRef<{ place: Place; at: Place }>(undefined);

  const begin = useEffectEvent((event: TouchEvent) => {
    // Also ends a running pinch when a third finger touches the region.
    pinch.current = undefined;
    if (event.touches.length !== 2 || !picture.current) return;
    event.preventDefault();
    const middle = middleOf(event.touches);
    const box = picture.current.getBoundingClientRect();
    const center = { x: (middle.x - box.left) / box.width, y: (middle.y - box.top) / box.height };
    pinch.current = { distance: distanceOf(event.touches), zoom, place: center };
  });
  const move = useEffectEvent((event: TouchEvent) => {
    if (event.touches.length !== 2 || !pinch.current) return;
    event.preventDefault();
    const { distance, zoom: before, place } = pinch.current;
    grip.current = { place, at: middleOf(event.touches) };
    // With a start at zoom 1.25 and 40 pixels, a distance of 80 pixels gives 2.5.
    setZoom(keepZoom((before * distanceOf(event.touches)) / distance));
  });
  const end = useEffectEvent(() => {
    pinch.current = undefined;
    grip.current = undefined;
  });

  useEffect(() => {
    if (!region) return undefined;
    const listening = new AbortController();
    // Only a listener that isn't passive can prevent the browser from zooming the whole page.
    const options = { passive: false, signal: listening.signal };
    region.addEventListener('touchstart', (event) => begin(event), options);
    region.addEventListener('touchmove', (event) => move(event), options);
    region.addEventListener('touchend', () => end(), options);
    region.addEventListener('touchcancel', () => end(), options);
    return () => listening.abort();
  }, [region]);

  // A layout effect runs after the new width is in the page but before it is painted, so the
  // picture doesn't visibly jump. If the box starts at 100 and is 800 wide, the place 0.5 lies at
  // 500. With the fingers at 400, the region scrolls right by 100.
  useLayoutEffect(() => {
    const box = picture.current?.getBoundingClientRect();
    if (!region || !box || !grip.current) return;
    const { place, at } = grip.current;
    region.scrollBy({
      left: box.left + place.x * box.width - at.x,
      top: box.top + place.y * box.height - at.y,
      behavior: 'instant',
    });
    // Used up, so a later zoom by button doesn't scroll to an old pinch.
    grip.current = undefined;
  }, [region, picture, zoom]);
}
