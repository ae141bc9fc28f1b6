/*
 * Runs the lists in a real browser, because the results depend on layout, scrolling, focus and
 * selection. Most tests render 10,000 rows of uneven height, scroll far away, wait until the
 * position has settled, and then compare the mounted row indexes or the boxes on the screen with
 * what a user should see. The tests share one handle, through which the helpers find the list
 * element, so a test that uses these helpers must pass it to the list it renders.
 */
import { createRef, type CSSProperties, useLayoutEffect } from 'react';
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { renderElement } from '#base/testing/renderElement.ts';
import { page, userEvent } from 'vitest/browser';
import { handleListKeyNav } from './handleListKeyNav.ts';
import type { ListHandle } from './listProps.ts';
import { PlainList } from './PlainList.tsx';
import { approachPlace, readScrollPosition } from './scrollPosition.ts';
import { WindowedList } from './WindowedList.tsx';

const handle = createRef<ListHandle>();
beforeEach(async () => {
  await page.viewport(800, 600);
});

/**
 * The buttons alone are 50 pixels high on average, (70 + 40 + 40) / 3, so the list is at least
 * 500,000 pixels high and the scroll offsets used below lie within it.
 */
const rows = Array.from({ length: 10_000 }, (_, index) => `Row ${index}`);
/** Makes every third row taller. */
const rowHeight = (index: number) => (index % 3 === 0 ? 70 : 40);
const renderRow = (text: string, index: number) => (
  <button style={{ display: 'block', height: rowHeight(index), margin: '5px 0' }}>{text}</button>
);

interface ViewProps {
  around?: CSSProperties;
  above?: number;
  pinnedIndex?: number;
}

const show = ({ around, above = 0, pinnedIndex }: ViewProps) =>
  renderElement(
    <div
      role="presentation"
      data-testid="around"
      style={around}
      onKeyDown={(event) => handleListKeyNav(event, 'button')}
    >
      <div style={{ height: above }} />
      <WindowedList
        items={rows}
        itemKey={(text) => text}
        renderItem={renderRow}
        handleRef={handle}
        pinnedIndex={pinnedIndex}
      />
    </div>,
  );
/**
 * The border shifts the content by 3 pixels, which the measured start of the list must take into
 * account. It is also why the tests compare rows with `top + 3` and `bottom - 3`.
 */
const scroller = { height: 500, overflowY: 'auto', border: '3px solid' } as const;
/** Waits long enough to notice a scroll position that doesn't last. Anything slower is polled for. */
async function settled(): Promise<void> {
  await new Promise((resolve) => setTimeout(resolve, 250));
  for (let frame = 0; frame < 3; frame += 1) await new Promise(requestAnimationFrame);
}
const mounted = () =>
  [...handle.current!.element()!.children].map((row) => Number((row as HTMLElement).dataset.index));
/**
 * Without `exact`, the name "Row 4" would also match "Row 40" and "Row 4000".
 */
const row = (index: number) => page.getByRole('button', { name: `Row ${index}`, exact: true });

const patienceMs = 20_000;

/** Waits until the rows in view follow each other without a gap or an overlap. */
const expectRowsInOrder = (top: number, bottom: number) =>
  vi.waitFor(() => {
    // If no row is in view yet, reading the first box throws, and `waitFor` tries again until the
    // time is up.
    const inView = [...handle.current!.element()!.children]
      .map((element) => element.getBoundingClientRect())
      .filter((box) => box.bottom > top && box.top < bottom);
    expect(inView[0]!.top).toBeLessThanOrEqual(top);
    expect(inView.at(-1)!.bottom).toBeGreaterThanOrEqual(bottom);
    // `slice(1)` shifts the indexes by one, so `inView[at]` is the box above `box`. With 0 digits,
    // the edges may differ by less than half a pixel.
    inView.slice(1).forEach((box, at) => expect(box.top).toBeCloseTo(inView[at]!.bottom, 0));
  }, patienceMs);

test('mounts the rows in view, from the first frame on and at any scroll position', async () => {
  show({ around: scroller, above: 300 });
  await expect.element(row(0)).toBeVisible();
  expect(mounted().length).toBeLessThan(40);
  const around = page.getByTestId('around').element();
  const { top, bottom } = around.getBoundingClientRect();

  // A short way, a jump over thousands of rows that were never measured, and a step back up into
  // rows that the jump left out.
  for (const offset of [5000, 250_000, 249_000]) {
    around.scrollTop = offset;
    await settled();
    expect(mounted().length).toBeLessThan(40);
    await expectRowsInOrder(top + 3, bottom - 3);
  }
  handle.current!.scrollToIndex(7000);
  await settled();
  // The distance in pixels between the middle of the row and the middle of the scrolling element.
  // The poll repeats it until the row is mounted and centred.
  const offCentre = () => {
    const box = row(7000).element().getBoundingClientRect();
    return Math.abs((box.top + box.bottom) / 2 - (top + bottom) / 2);
  };
  await expect.poll(offCentre).toBeLessThan(10);
});

test('follows the scrolling of the window if no element around the list scrolls', async () => {
  show({ above: 2000 });
  window.scrollTo(0, 100_000);
  await settled();
  expect(mounted().length).toBeLessThan(40);
  // 600 is the height of the viewport that is set before each test.
  await expectRowsInOrder(0, 600);
  // The window outlives this test, so its scroll position must not leak into the next one.
  window.scrollTo(0, 0);
});

test('keeps focused, selected and pinned rows mounted when they are out of view', async () => {
  show({ around: scroller, pinnedIndex: 9000 });
  await expect.element(row(4)).toBeVisible();
  (row(4).element() as HTMLElement).focus();
  // Selects from the start of row 5 to the end of row 6. The offsets count child nodes, and each
  // button has one text node.
  document.getSelection()!.setBaseAndExtent(row(5).element(), 0, row(6).element(), 1);
  await settled();
  page.getByTestId('around').element().scrollTop = 100_000;
  await settled();
  // The focus on row 4 keeps 3, 4 and 5, the selection keeps 5 and 6, and 9000 is pinned. The
  // first and the last row of the list are expected too. The filter drops the rows in view, which
  // are somewhere between 1000 and 2500.
  await expect
    .poll(() => mounted().filter((index) => index < 10 || index > 8000))
    .toEqual([0, 3, 4, 5, 6, 9000, 9999]);

  document.getSelection()!.removeAllRanges();
  // The kept rows at the top have indexes below 100, so this finds a row near the current scroll
  // position. When it takes the focus, rows 3 to 6 have no reason left to stay, and at most one
  // row from the top may remain.
  const elsewhere = mounted().find((index) => index > 100)!;
  (row(elsewhere).element() as HTMLElement).focus();
  await expect.poll(() => mounted()[1]).toBeGreaterThan(100);
});

test("copies all selected rows, including those that aren't in view", async () => {
  const few = rows.slice(0, 500);
  renderElement(
    <div style={scroller}>
      <WindowedList
        items={few}
        itemKey={(text) => text}
        renderItem={renderRow}
        handleRef={handle}
      />
    </div>,
  );
  await expect.element(row(4)).toBeVisible();
  // Row 499 is far out of view, but it can be selected because the last row is mounted.
  const [first, last] = [row(4).element(), row(499).element()];
  document.getSelection()!.setBaseAndExtent(first, 0, last, 1);
  let copied = '';
  // Listeners of the window run last. So this reads the selection as the browser copies it: after the list has mounted
  // all selected rows.
  window.addEventListener('copy', () => (copied = document.getSelection()!.toString()), {
    once: true,
  });
  await userEvent.copy();
  // The numbers in the copied text must run from 4 to 499 without a gap, in order.
  expect(copied.match(/\d+/g)?.map(Number)).toEqual(few.map((_, index) => index).slice(4));
  await expect.poll(() => mounted().length).toBeLessThan(40);
  document.getSelection()!.removeAllRanges();
});

test('ignores a change of the selection while the list is unmounted', () => {
  function Page({ listed }: { listed: boolean }) {
    // This layout effect runs in the same commit that removes the list, when the ref of the list
    // is already empty. A listener that was removed only in a later, passive effect would still
    // get the event here.
    useLayoutEffect(() => {
      if (!listed) document.dispatchEvent(new Event('selectionchange'));
    }, [listed]);
    return (
      <>
        <p>Above</p>
        {listed && <WindowedList items={rows} itemKey={(text) => text} renderItem={renderRow} />}
      </>
    );
  }
  // An error in an event listener isn't thrown by `dispatchEvent` but reported to the window, so
  // the test has to listen there.
  const fail = vi.fn((event: ErrorEvent) => event.preventDefault());
  window.addEventListener('error', fail);
  onTestFinished(() => window.removeEventListener('error', fail));
  renderElement(<Page listed />);
  // The selection must contain text. With a collapsed one, `selectedRows` returns before it
  // touches the list, and the test would prove nothing.
  document.getSelection()!.selectAllChildren(page.getByText('Above').element());
  renderElement(<Page listed={false} />);
  document.getSelection()!.removeAllRanges();
  expect(fail).not.toHaveBeenCalled();
});

test('moves the focus with the keys to rows that are out of view', async () => {
  show({ around: scroller });
  await expect.element(row(4)).toBeVisible();
  (row(4).element() as HTMLElement).focus();
  page.getByTestId('around').element().scrollTop = 100_000;
  await settled();
  // Each key starts from the row that the key before it focused, so the order matters: 9998 is
  // reached from 9999.
  for (const [key, index] of [
    ['ArrowDown', 5],
    ['End', 9999],
    ['ArrowUp', 9998],
    ['Home', 0],
  ] as const) {
    await userEvent.keyboard(`{${key}}`);
    await expect.element(row(index)).toHaveFocus();
    await expect.element(row(index)).toBeInViewport();
  }
});

test('measures its rows again after it was hidden or its width has changed, and keeps its place', async () => {
  const text = Array.from({ length: 60 }, () => 'word').join(' ');
  const showTexts = (around: CSSProperties) =>
    renderElement(
      <div data-testid="around" style={{ ...scroller, ...around }}>
        <WindowedList
          items={rows}
          itemKey={(key) => key}
          renderItem={(key) => (
            <p>
              {key} {text}
            </p>
          )}
          handleRef={handle}
        />
      </div>,
    );
  // While the list is hidden there is nothing to measure, so no rows are mounted until it is
  // shown.
  showTexts({ width: 700, display: 'none' });
  expect(mounted()).toEqual([]);
  showTexts({ width: 700 });
  await settled();
  const around = page.getByTestId('around').element();
  const { top, bottom } = around.getBoundingClientRect();
  const firstInView = () =>
    Number(
      [...handle.current!.element()!.children]
        .find((element) => element.getBoundingClientRect().bottom > top + 3)!
        .getAttribute('data-index'),
    );
  around.scrollTop = 100_000;
  await settled();
  const first = firstInView();
  // At 250 pixels the text wraps into more lines and all rows grow, at 700 they shrink again. The
  // same row must stay first in view both times.
  for (const width of [250, 700]) {
    showTexts({ width });
    await settled();
    await expectRowsInOrder(top + 3, bottom - 3);
    await expect.poll(firstInView).toBe(first);
  }
});

test('scrolls back to a stored row after the list was closed and opened again', async () => {
  show({ around: scroller, above: 300 });
  const around = () => page.getByTestId('around').element();
  around().scrollTop = 20_000;
  await settled();
  around().scrollTop += 500;
  await settled();
  const place = readScrollPosition(around());
  // Unmounts the list, so that the next call builds a new one without the old measurements.
  renderElement(null);
  // The space above is now 100 instead of 300 pixels, so the old `scrollTop` alone would lead to
  // another place in the list.
  show({ around: scroller, above: 100 });
  await expect.element(row(0)).toBeVisible();
  approachPlace(around(), place);
  expect(approachPlace(around(), place), 'before the row is drawn').toBe(false);
  // One call isn't enough: each attempt can get closer, and the result is true only once the row
  // is drawn.
  await expect.poll(() => approachPlace(around(), place)).toBe(true);
  await settled();
  expect(readScrollPosition(around())).toEqual({ ...place, top: expect.closeTo(place.top, 0) });
});

test("doesn't change the scroll position while it is in a hidden tab", async () => {
  const showTab = (listIsOpen: boolean) =>
    renderElement(
      <div data-testid="around" style={scroller}>
        <div hidden={!listIsOpen}>
          <WindowedList items={rows} itemKey={(text) => text} renderItem={renderRow} />
        </div>
        <div hidden={listIsOpen} style={{ height: 2000 }} />
      </div>,
    );
  showTab(true);
  await expect.element(row(4)).toBeVisible();
  showTab(false);
  const around = page.getByTestId('around').element();
  around.scrollTop = 700;
  await settled();
  expect(around.scrollTop).toBe(700);
});

test('scrolls to a row of a short list, and ignores an index without a row', () => {
  renderElement(
    <div data-testid="around" style={scroller}>
      <PlainList
        items={rows.slice(0, 50)}
        itemKey={(text) => text}
        renderItem={renderRow}
        handleRef={handle}
      />
    </div>,
  );
  // The rows have the indexes 0 to 49, so 50 is the first one without a row.
  handle.current!.scrollToIndex(50);
  expect(page.getByTestId('around').element().scrollTop).toBe(0);
  handle.current!.scrollToIndex(30);
  // The 30 buttons above this row take up at least 1500 pixels, so its top is above 500 only after
  // scrolling.
  expect(row(30).element().getBoundingClientRect().top).toBeLessThan(500);
});
