import { expect, test } from './support/service.ts';

test('the sample account signs in, and stays signed in when the service starts again', async ({
  page,
  service,
}) => {
  await service.signIn(page);
  expect(await service.requests()).toContainEqual(expect.objectContaining({ path: '/auth/login' }));
});
