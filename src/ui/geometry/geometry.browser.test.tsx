/*
 * Checks the popover, dock, resize handle and width hooks against the layout and events of a real
 * browser. Small components hand each hook its refs and state, and the tests compare the resulting
 * rectangles, styles and attributes with exact pixel values. Results that arrive through an
 * animation frame, an observer or a window event are polled, while results of the first layout
 * pass are read at once.
 */
import { useRef, useState, type CSSProperties } from 'react';
import { flushSync } from 'react-dom';
import { beforeEach, expect, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import '#ui/styles/styles.css';
import { ResizeHandle } from './ResizeHandle.tsx';
import { useAnchoredPopover } from './useAnchoredPopover.ts';
import { useDockDrag } from './useDockDrag.ts';
import { useElementWidth } from './useElementWidth.ts';

beforeEach(async () => {
  // The expected coordinates are worked out for this window size. Setting it before each test also
  // undoes the smaller height that the dock test leaves behind.
  await page.viewport(800, 600);
});

const rectOf = (testId: string) => page.getByTestId(testId).element().getBoundingClientRect();

/**
 * Pointer id 1 is the same for each event, because a drag ignores moves and releases with another
 * id than its press. The event must bubble to reach React's handlers, and `flushSync` renders the
 * state changes before the next event is sent.
 */
function pointer(type: string, element: Element, clientX: number, clientY = 0) {
  const event = {
    bubbles: true,
    cancelable: true,
    pointerId: 1,
    isPrimary: true,
    clientX,
    clientY,
  };
  flushSync(() => element.dispatchEvent(new PointerEvent(type, event)));
}

interface PickerProps {
  floating?: boolean;
  anchor: CSSProperties;
  panel?: CSSProperties;
}

/**
 * The content is 900 px high, more than the window, so a floating panel has to limit its height
 * and scroll.
 */
function Picker({ floating = true, anchor, panel }: PickerProps) {
  const { anchorRef, panelRef } = useAnchoredPopover(true, 8, floating);
  return (
    <div style={{ position: 'absolute', ...anchor }}>
      <div ref={anchorRef} data-testid="anchor" style={{ width: 100, height: 30 }} />
      <div
        ref={panelRef}
        data-testid="panel"
        style={{ position: 'absolute', width: 300, overflowY: 'auto', ...panel }}
      >
        <div style={{ height: 900 }} />
      </div>
    </div>
  );
}

test('opens a floating panel on the side with more room, limits its height, and keeps its scroll position', async () => {
  renderElement(<Picker anchor={{ left: 500, top: 400 }} />);
  const panel = page.getByTestId('panel').element() as HTMLElement;
  // The anchor spans 400 to 430. That leaves 600 - 430 - 8 = 162 px below and 392 px above, so the
  // panel opens upwards. Its height is 400 - 2 * 8 = 384.
  expect(panel.dataset.side).toBe('top');
  expect(rectOf('panel')).toMatchObject({ right: 600, bottom: 392, height: 384 });
  expect(panel.style.getPropertyValue('--vl-popover-height')).toBe('384px');

  panel.scrollTop = 200;
  // A resize observer also reports right after it starts observing, which schedules another
  // placement. The wait lets that placement run, and it must restore the scroll position after
  // measuring the panel at full height.
  await new Promise((resolve) => setTimeout(resolve, 60));
  expect(panel.scrollTop).toBe(200);
});

test('moves a panel together with its anchor, and keeps the panel inside the window', async () => {
  renderElement(<Picker anchor={{ left: 20, top: 50 }} />);
  // Aligned with the anchor's right edge at 120, the panel would begin at -180. It is shifted by
  // 188 px to keep the gap of 8.
  expect(rectOf('panel')).toMatchObject({ left: 8, top: 88 });
  renderElement(<Picker anchor={{ left: 400, top: 60 }} />);
  // Moving the anchor changes no size, so the resize event is what triggers the new placement. It
  // runs in the next frame, hence the polling.
  window.dispatchEvent(new Event('resize'));
  await expect.poll(() => rectOf('panel')).toMatchObject({ right: 500, top: 98 });
});

test("keeps an inline panel inside its scrolling container, and restores the panel's own maximum width at the end", () => {
  const around = { left: 100, width: 350, height: 500, overflowX: 'auto' } as const;
  renderElement(
    <div style={{ position: 'absolute', ...around }}>
      <Picker floating={false} anchor={{ left: 200, top: 10 }} panel={{ maxWidth: 280 }} />
    </div>,
  );
  // The container spans 100 to 450. The panel would reach from 300 to 600, so it moves left by 158
  // px and ends at 450 - 8 = 442.
  expect(rectOf('panel')).toMatchObject({ right: 442, top: 48 });
  const panel = page.getByTestId('panel').element() as HTMLElement;
  // The room is 350 - 2 * 8 = 334. The panel's own limit of 280 px is set aside while it is
  // anchored, and comes back on unmount.
  expect(panel.style.maxWidth).toBe('334px');
  renderElement(null);
  expect(panel.style.maxWidth).toBe('280px');
});

function Dock({ onOpen }: { onOpen: () => void }) {
  const frameRef = useRef<HTMLButtonElement>(null);
  const { side, top, dragPoint, isClickSuppressed, handlers } = useDockDrag({
    frameRef,
    bottomGap: () => 100,
  });
  // During a drag, the dock follows the drag point. Otherwise it sits 8 px from its side, at 300
  // px until a drag has stored a top.
  const place = dragPoint ?? { [side]: 8, top: top ?? 300 };
  return (
    <button
      ref={frameRef}
      style={{ position: 'fixed', width: 40, height: 40, ...place }}
      onClick={() => isClickSuppressed() || onOpen()}
      {...handlers}
    >
      {side}
    </button>
  );
}

test('lets the user drag a dock to the other side without clicking it', async () => {
  const onOpen = vi.fn();
  renderElement(<Dock onOpen={onOpen} />);
  const dock = page.getByRole('button').element() as HTMLElement;
  // Scripted events have no active pointer, so the browser's own `setPointerCapture` would throw
  // here.
  dock.setPointerCapture = vi.fn();
  const drag = (x: number, y: number) => {
    pointer('pointerdown', dock, 760, 310);
    pointer('pointermove', dock, x, y);
    pointer('pointerup', dock, x, y);
    // Browsers send a click after the release, but scripted pointer events don't cause one. It
    // must follow in the same task, because the suppression ends with a timeout of zero.
    dock.click();
  };
  // This moves about 2.8 px, less than the threshold of 4, so it still counts as a click.
  drag(762, 312);
  expect(onOpen).toHaveBeenCalledTimes(1);
  drag(100, 580);
  expect(onOpen).toHaveBeenCalledTimes(1);
  // The pointer ends at 100, in the left half. The top would be 570, but is limited to 600 - 40 -
  // 100 = 460.
  expect(dock.getBoundingClientRect()).toMatchObject({ left: 8, top: 460 });

  await page.viewport(800, 400);
  // The lower window leaves 400 - 40 - 100 = 260 as the largest top.
  await expect.poll(() => dock.getBoundingClientRect().top).toBe(260);
  dock.click();
  expect(onOpen).toHaveBeenCalledTimes(2);
});

test('keeps a dock on its side if the system cancels the drag', async () => {
  renderElement(<Dock onOpen={() => {}} />);
  const dock = page.getByRole('button').element() as HTMLElement;
  dock.setPointerCapture = vi.fn();
  pointer('pointerdown', dock, 760, 310);
  pointer('pointermove', dock, 700, 200);
  // The cancel event carries the position 0, 0, which would mean the left side. The last move
  // counts instead: the pointer was at 700, so the dock stays right, with its top at 200 - 10 =
  // 190.
  pointer('pointercancel', dock, 0, 0);
  await expect.poll(() => dock.getBoundingClientRect()).toMatchObject({ top: 190, right: 792 });
});

function Panel({ edge }: { edge: 'start' | 'end' }) {
  const [width, setWidth] = useState(300);
  const limits = { min: 200, max: 500, label: 'Resize' };
  return (
    <ResizeHandle
      {...{ edge, width, ...limits }}
      onResize={setWidth}
      onReset={() => setWidth(250)}
    />
  );
}

// Moving right widens a panel with its handle at the end and narrows one with its handle at the
// start. From 300, a drag of 40 px gives 340 or 260.
test.each([
  { edge: 'end', right: '316', drag: '340' },
  { edge: 'start', right: '284', drag: '260' },
] as const)(
  'resizes a panel by keyboard and pointer with a handle at the $edge',
  async ({ edge, right, drag }) => {
    renderElement(<Panel edge={edge} />);
    const handle = page.getByRole('separator');
    const element = handle.element() as HTMLElement;
    element.focus();
    await userEvent.keyboard('{ArrowRight}');
    await expect.element(handle).toHaveAttribute('aria-valuenow', right);
    await userEvent.keyboard('{Home}');
    await expect.element(handle).toHaveAttribute('aria-valuenow', '200');
    await userEvent.keyboard('{End}{ArrowLeft}{ArrowRight}');
    await expect.element(handle).toHaveAttribute('aria-valuenow', '500');

    // The new key discards the old state, so the width starts at 300 again.
    renderElement(<Panel key="new" edge={edge} />);
    const dragged = handle.element() as HTMLElement;
    dragged.setPointerCapture = vi.fn();
    pointer('pointerdown', dragged, 100);
    pointer('pointermove', dragged, 140);
    await expect.element(handle).toHaveAttribute('aria-valuenow', drag);
    expect(document.body.style.cursor).toBe('col-resize');
    // Losing the window's focus must end the drag. The move to 200 that follows must therefore
    // leave the width alone.
    flushSync(() => window.dispatchEvent(new Event('blur')));
    expect(document.body.style.cursor).toBe('');
    pointer('pointermove', dragged, 200);
    pointer('pointerup', dragged, 200);
    await expect.element(handle).toHaveAttribute('aria-valuenow', drag);
  },
);

function Measured({ width }: { width?: number }) {
  const [attach, measured] = useElementWidth();
  return (
    <>
      {width && <div ref={attach} style={{ width }} />}
      <output>{measured}</output>
    </>
  );
}

test('returns the width of an element at once, follows changes, and keeps the last width when the element is removed', async () => {
  const width = () => page.getByRole('status').element().textContent;
  renderElement(<Measured width={120} />);
  // The ref callback measures the element as soon as it is attached, so no polling is needed.
  // Later changes come from a resize observer.
  expect(width()).toBe('120');
  renderElement(<Measured width={240} />);
  await expect.poll(width).toBe('240');
  renderElement(<Measured />);
  // Detaching only disconnects the observer and doesn't reset the width.
  expect(width()).toBe('240');
});
