import { expect, test } from 'vitest';
import { service } from '#base/testing/service.ts';
import { storeTokens } from '#transport/session/tokens.ts';
import { projectApi } from '#features/projects/api.ts';
import { colleagueAccess, noteColleagueMoments, useProjectSearch } from './colleagueMoments.ts';

test('a moment that is a colleague’s for one user can be the own one of the next in the same tab', async () => {
  storeTokens(await service.signIn());
  noteColleagueMoments([7], { access: 'read', projectId: '' });
  expect(colleagueAccess(7)).toBe('read');
  storeTokens(await service.signIn('maud@example.com'));
  expect(colleagueAccess(7)).toBeUndefined();
});

test('whoever may do more in a project by now may do more with its moments', async () => {
  storeTokens(await service.signIn());
  const { project_id: projectId } = await projectApi.createProject({
    name: 'Harbour',
    description: '',
  });
  noteColleagueMoments([7], { access: 'read', projectId });
  await useProjectSearch.getState().refreshColleagueAccess(7);
  expect(colleagueAccess(7)).toBe('edit');
});
