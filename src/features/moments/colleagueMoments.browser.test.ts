/*
 * These tests run the store and helpers of colleagueMoments.ts against a test service, with real
 * sign-ins, projects and invitations. Whoever's tokens were stored last is the current user, so
 * the order of the `storeTokens` calls decides whose requests and whose remembered access each
 * step uses.
 */
import { expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { projectApi, projectMembersApi } from '#features/projects/api.ts';
import { projectRecordingsApi } from '#features/projects/recordingsApi.ts';
import type { ProjectReference } from '#features/projects/records.ts';
import { momentsApi } from '#models/moments/api.ts';
import { colleagueAccess, noteColleagueMoments, useProjectSearch } from './colleagueMoments.ts';

test('forgets the access to colleagues’ moments when another user signs in', async () => {
  storeTokens(await service.signIn());
  noteColleagueMoments([7], { access: 'read', projectId: '' });
  expect(colleagueAccess(7)).toBe('read');
  storeTokens(await service.signIn('maud@example.com'));
  // `colleagueAccess` opens the current user's record on each call, so the new sign-in alone must
  // hide the entry.
  expect(colleagueAccess(7)).toBeUndefined();
});

test('updates the access to a moment after the user’s role in the project has changed', async () => {
  storeTokens(await service.signIn());
  const { project_id: projectId } = await projectApi.createProject({
    name: 'Harbour',
    description: '',
  });
  noteColleagueMoments([7], { access: 'read', projectId });
  // The refresh asks only for the projects noted for the moment, so moment 7 needn't be in this
  // one. The creator's role then replaces the noted 'read'.
  await useProjectSearch.getState().refreshColleagueAccess(7);
  expect(colleagueAccess(7)).toBe('edit');
});

test('finds moments that colleagues add later, and allows editing if one of the projects does', async () => {
  const maud = await service.signIn('maud@example.com');
  const sam = await service.signIn();
  const { findColleagueMoments } = useProjectSearch.getState();
  async function invite(role: 'viewer' | 'editor') {
    storeTokens(maud);
    const { project_id: id, name } = await projectApi.createProject({
      name: role,
      description: '',
    });
    const { token } = await projectMembersApi.createProjectInvitation(id, {
      role,
      max_uses: 1,
    });
    storeTokens(sam);
    await projectMembersApi.acceptProjectInvitation(token);
    return { id, name };
  }
  const add = async (project: ProjectReference, momentId: number) => {
    storeTokens(maud);
    await projectRecordingsApi.addToProject(project, [momentId]);
    storeTokens(sam);
    await findColleagueMoments();
  };

  // The invitations must run one after the other, because both switch the shared tokens.
  const [read, edited] = [await invite('viewer'), await invite('editor')];
  storeTokens(maud);
  const [first, later, another] = (await momentsApi.listMoments()).moments.map(({ id }) => id);
  await add(read, first!);
  expect(colleagueAccess(first!)).toBe('read');
  await add(edited, later!);
  expect(colleagueAccess(later!)).toBe('edit');
  // The moment is now in both projects, with 'read' in one and 'edit' in the other. A single
  // 'edit' is enough.
  await add(read, later!);
  expect(colleagueAccess(later!)).toBe('edit');

  // This moment was first found in a project that no longer exists.
  noteColleagueMoments([another!], { access: 'read', projectId: 'gone' });
  storeTokens(maud);
  await projectRecordingsApi.addToProject(edited, [another!]);
  storeTokens(sam);
  // The lookup of 'gone' leaves no known project, so the refresh falls back to a full search. The
  // editor project now holds two moments instead of one and is therefore read again.
  await useProjectSearch.getState().refreshColleagueAccess(another!);
  expect(colleagueAccess(another!)).toBe('edit');
});
