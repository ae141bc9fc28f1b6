/*
 * Runs the hook in a browser against the test service, with a recording placed directly in the
 * store. The project is renamed and then deleted, and the test checks the shown name and the
 * reported failure.
 */
import { service } from '#base/testing/service.ts';
import { comeBackLater } from '#base/testing/comeBackLater.ts';
import { renderElement } from '#base/testing/renderElement.ts';
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { storeTokens } from '#transport/session/tokens.ts';
import { projectApi } from './api.ts';
import { useRecordingLinkFailures } from './recordingLinks.ts';
import { useRecordingProject } from './useRecordingProject.ts';
import { useWorkspaceMeetingStore } from './workspaceMeetingStore.ts';

/**
 * An `output` element has the implicit role `status`, by which the test finds it.
 */
const Shown = () => <output>{useRecordingProject()?.name ?? 'none'}</output>;

test("updates the project's name during a recording, and reports that the project was deleted", async () => {
  storeTokens(await service.signIn());
  const { project_id: id } = await projectApi.createProject({ name: 'Fair', description: '' });
  const recording = {
    key: 'one',
    startedAt: 0,
    elapsed: 0,
    momentId: 1,
    phase: 'live' as const,
    segments: [],
    project: { id, name: 'Fair' },
  };
  useWorkspaceMeetingStore.setState({ currentKey: 'one', recordings: { one: recording } });
  renderElement(<Shown />);
  await projectApi.updateProject(id, { name: 'Fair 2027' });
  comeBackLater();
  await expect.element(page.getByRole('status')).toHaveTextContent('Fair 2027');
  await projectApi.deleteProject(id);
  comeBackLater();
  // The hook leaves the project and reports the removal without awaiting in between, so once
  // 'none' appears the failure is already stored.
  await expect.element(page.getByRole('status')).toHaveTextContent('none');
  // The hook reports the current name, not the 'Fair' that the recording was given.
  const refused = { project: { id, name: 'Fair 2027' }, momentId: 1, isRefused: true };
  expect(useRecordingLinkFailures.getState().failed).toEqual([refused]);
});
