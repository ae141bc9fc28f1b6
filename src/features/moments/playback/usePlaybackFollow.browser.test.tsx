/*
 * Renders a small transcript with the hook active and presses the same key from two focused
 * elements, to check which press ends following.
 */
import { useRef } from 'react';
import { expect, test, vi } from 'vitest';
import { userEvent } from 'vitest/browser';
import { renderElement } from '#base/testing/renderElement.ts';
import { usePlaybackFollow } from './usePlaybackFollow.ts';

function Transcript({ onStop }: { onStop: () => void }) {
  const scopeRef = useRef<HTMLDivElement>(null);
  usePlaybackFollow({
    activeSegmentId: 'line',
    following: true,
    enabled: true,
    playing: true,
    onStop,
    scopeRef,
  });
  return (
    <div ref={scopeRef}>
      <input type="range" />
      <h1 tabIndex={-1}>Title</h1>
      <p data-segment-id="line">Morning, everyone.</p>
    </div>
  );
}

test('stops following the playback when the user scrolls with the keyboard', async () => {
  const onStop = vi.fn<() => void>();
  const place = renderElement(<Transcript onStop={onStop} />);
  // In a range input, Page Down changes the value instead of scrolling, so following must
  // continue.
  place.querySelector('input')!.focus();
  await userEvent.keyboard('{PageDown}');
  expect(onStop).not.toHaveBeenCalled();
  // The heading can take the focus because of its `tabIndex`, and the key has no other use there.
  place.querySelector('h1')!.focus();
  await userEvent.keyboard('{PageDown}');
  expect(onStop).toHaveBeenCalledOnce();
});
