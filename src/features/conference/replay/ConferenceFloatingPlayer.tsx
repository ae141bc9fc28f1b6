/*
 * Wraps a video so that it can leave its place in the page and float in the window, where it can
 * be dragged, moved by keys, sent back or closed. The outer element stays in the page and tells
 * whether the place is out of view, while the inner frame moves. Visibility, playback, fullscreen
 * and dismissal are combined into one floating state during rendering. That state turns on the
 * toolbar, the chosen position and the padding that stands in for the frame's surroundings.
 */
import {
  type KeyboardEvent,
  type PointerEvent,
  type ReactNode,
  type RefObject,
  useEffect,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { useTranslation } from '#i18n/texts.ts';
import { IconButton } from '#ui/base/IconButton.tsx';
import { ArrowLeftIcon, GripHorizontalIcon, XIcon } from '#ui/icons/icons.ts';
import { scrollSmoothlyTo } from '../scrollSmoothlyTo.ts';
import { type Position, placeAfterKey, placeInWindow } from './floatingPlace.ts';
import { useOutOfView } from './useOutOfView.ts';
import './replay.css';

interface ConferenceFloatingPlayerProps {
  playing: boolean;
  /** Whether there is a video to show. */
  enabled: boolean;
  /** Called when the user closes the floating video. */
  onDismiss: () => void;
  children: ReactNode;
}

function useIsPageFullscreen(): boolean {
  const [isFullscreen, setFullscreen] = useState(false);
  useEffect(() => {
    const updateFullscreen = () => setFullscreen(document.fullscreenElement !== null);
    document.addEventListener('fullscreenchange', updateFullscreen);
    return () => document.removeEventListener('fullscreenchange', updateFullscreen);
  }, []);
  return isFullscreen;
}

/** Returns the height of everything around the video, measured while the video doesn't float. */
function useChromeHeight(frame: RefObject<HTMLElement | null>, floating: boolean): number {
  // This value applies until the first measurement.
  const [height, setHeight] = useState(50);
  useLayoutEffect(() => {
    // The floating frame also contains the toolbar, which would be counted as part of the height
    // in the page.
    if (floating) return undefined;
    const measure = () => {
      // Measure the placeholder, too. The observer isn't called when a video of the same size replaces the placeholder.
      const picture = frame.current!.querySelector<HTMLElement>('video, .vl-replay__waiting');
      // A frame of 410 pixels around a picture of 360 gives 50.
      if (picture) setHeight(frame.current!.offsetHeight - picture.offsetHeight);
    };
    // Observing also triggers a first call, so no separate measurement is needed at the start.
    const observer = new ResizeObserver(measure);
    observer.observe(frame.current!);
    return () => observer.disconnect();
  }, [frame, floating]);
  return height;
}

/** Lets a playing video float in a corner of the window when the user scrolls past it. */
export function ConferenceFloatingPlayer({
  playing,
  enabled,
  onDismiss,
  children,
}: ConferenceFloatingPlayerProps) {
  const { t } = useTranslation();
  const wrapper = useRef<HTMLDivElement>(null);
  const frame = useRef<HTMLDivElement>(null);
  // Distance from the frame's top left corner to the pointer during a drag, and undefined
  // otherwise. It is a ref because a change needs no rendering.
  const grip = useRef<Position>(undefined);
  const [isDismissed, setDismissed] = useState(false);
  const [floats, setFloats] = useState(false);
  // Undefined until the user moves the frame. The style sheet then decides the place.
  const [position, setPosition] = useState<Position>();
  const isOutOfView = useOutOfView(wrapper, enabled);
  const isFullscreen = useIsPageFullscreen();
  const chromeHeight = useChromeHeight(frame, floats);

  // Scrolling back to the video ends the dismissal, so that it can float again the next time. The
  // condition also prevents an endless loop of renders, because the state is set while rendering.
  if (!isOutOfView && isDismissed) setDismissed(false);
  // Floating starts only while the video plays, but it continues when the user pauses, since
  // `floats` is already true. Otherwise the pause button would make the floating video vanish.
  const shouldFloat =
    enabled && isOutOfView && !isDismissed && !isFullscreen && (playing || floats);
  if (shouldFloat !== floats) setFloats(shouldFloat);

  const moveTo = (target: Position) =>
    setPosition(placeInWindow(target, frame.current!.getBoundingClientRect(), window));

  // A smaller window could leave a moved frame outside its edges. A frame that was never moved
  // keeps its undefined position.
  useEffect(() => {
    if (!floats) return undefined;
    const stayInWindow = () =>
      setPosition(
        (current) =>
          current && placeInWindow(current, frame.current!.getBoundingClientRect(), window),
      );
    window.addEventListener('resize', stayInWindow);
    return () => window.removeEventListener('resize', stayInWindow);
  }, [floats]);

  function beginDrag(event: PointerEvent<HTMLElement>): void {
    if (!event.isPrimary || event.button !== 0) return;
    const { x, y } = frame.current!.getBoundingClientRect();
    // If the frame is at 900, 500 and the pointer at 940, 510, the grip is 40, 10. Moving the
    // pointer to 840, 460 then asks for the place 800, 450, so the frame doesn't jump to the
    // pointer.
    grip.current = { x: event.clientX - x, y: event.clientY - y };
    // Sends later pointer events to the handle even if a fast movement leaves it.
    event.currentTarget.setPointerCapture(event.pointerId);
  }

  function drag({ clientX, clientY }: PointerEvent): void {
    // Move events also arrive when the pointer only hovers over the handle, and these have no
    // grip.
    if (grip.current) moveTo({ x: clientX - grip.current.x, y: clientY - grip.current.y });
  }

  function moveByKey(event: KeyboardEvent): void {
    const next = placeAfterKey(event.key, frame.current!.getBoundingClientRect());
    // Keys without a place keep their usual effect in the browser. Home clears the position if
    // `placeAfterKey` returns none for it.
    if (!next && event.key !== 'Home') return;
    event.preventDefault();
    if (next) moveTo(next);
    else setPosition(undefined);
  }

  const title = t('conference.media.videoReplayTitle');
  const endDrag = () => void (grip.current = undefined);
  return (
    <div
      ref={wrapper}
      className="vl-floating-place"
      style={floats ? { paddingBottom: chromeHeight } : undefined}
    >
      <div
        ref={frame}
        className="vl-floating-frame"
        data-floating={floats || undefined}
        style={
          floats && position
            ? { left: position.x, top: position.y, right: 'auto', bottom: 'auto' }
            : {}
        }
      >
        {floats && (
          <div className="vl-floating-frame__toolbar">
            <button
              type="button"
              className="vl-floating-frame__handle"
              aria-label={title}
              data-tooltip={title}
              onPointerDown={beginDrag}
              onPointerMove={drag}
              onPointerUp={endDrag}
              onPointerCancel={endDrag}
              onKeyDown={moveByKey}
            >
              <GripHorizontalIcon size={16} />
              <span className="truncate">{title}</span>
            </button>
            <IconButton
              aria-label={t('common.back')}
              onClick={() => {
                setDismissed(true);
                // The wrapper never left the page, so it marks where the video belongs.
                scrollSmoothlyTo(wrapper.current, 'start');
              }}
            >
              <ArrowLeftIcon size={16} />
            </IconButton>
            <IconButton
              aria-label={t('common.close')}
              onClick={() => {
                // Pausing alone wouldn't hide the frame, because a floating video stays when it is
                // paused.
                setDismissed(true);
                onDismiss();
              }}
            >
              <XIcon size={16} />
            </IconButton>
          </div>
        )}
        {children}
      </div>
    </div>
  );
}
