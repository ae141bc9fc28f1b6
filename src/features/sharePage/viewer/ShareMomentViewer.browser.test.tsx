/*
 * Renders the viewer directly with a mapped reply, without a route or a request for the link, and
 * checks that the summary is visible.
 */
import '#base/testing/service.ts';
import { MemoryRouter } from 'react-router';
import { beforeAll, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { draw } from '#base/testing/draw.ts';
import { mapSharedMomentView } from '#records/shares/shareMappers.ts';
import { fromJson } from '#schema/runtime.ts';
import { GetShareResponseSchema } from '#schema/vorlane/sharing/v1/shared_content_pb.ts';
import { firstTexts } from '#texts/languages.ts';
import { ShareMomentViewer } from './ShareMomentViewer.tsx';

beforeAll(() => firstTexts);

test('a moment of whose recording nothing is told yet shows its summary', async () => {
  const moment = { id: 7, title: 'Tides', summary: 'Two hills of water' };
  // The mode follows a recording, but the reply has no `live` part. The viewer needs both for its
  // live layout, so it must show the ordinary content here instead of empty live panes.
  const reply = { moment, contentMode: 'SHARE_CONTENT_MODE_FOLLOW_RECORDING' };
  const share = mapSharedMomentView(fromJson(GetShareResponseSchema, reply));
  draw(
    <MemoryRouter>
      <ShareMomentViewer share={share} />
    </MemoryRouter>,
  );
  await expect.element(page.getByText(moment.summary).first()).toBeVisible();
});
