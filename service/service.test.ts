import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, beforeAll, expect, test, vi } from 'vitest';
import { startService } from './service.ts';

const data = mkdtempSync(join(tmpdir(), 'vorlane-service-'));
let service: Awaited<ReturnType<typeof startService>>;
let sam: Tokens;

interface Tokens {
  accessToken: string;
  refreshToken: string;
}

async function ask(address: string, body?: object, token = sam?.accessToken) {
  const [method, path] = address.split(' ');
  const base = `http://localhost:${service.port}${path!.startsWith('/__') ? '' : '/api/v1'}`;
  const reply = await fetch(base + path, {
    method,
    headers: { 'Content-Type': 'application/json', Authorization: `Bearer ${token}` },
    body: body && JSON.stringify(body),
  });
  return { status: reply.status, body: (await reply.json()) as Record<string, unknown> };
}

beforeAll(async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  service = await startService({ data, port: 0, scriptable: true });
  const login = { email: 'sam@example.com', password: 'sample-pass-1' };
  sam = (await ask('POST /auth/login', login)).body.tokens as Tokens;
});

afterAll(async () => {
  await service.close();
  rmSync(data, { recursive: true });
});

test('a session outlives a restart, and its refresh token is worth something once', async () => {
  const login = { email: 'new@example.com', password: 'sample-pass-1' };
  const { refreshToken } = (await ask('POST /auth/login', login)).body.tokens as Tokens;
  await service.close();
  service = await startService({ data, port: 0, scriptable: true });

  const first = await ask('POST /auth/refresh', { refresh_token: refreshToken });
  expect(first.status).toBe(200);
  const again = await ask('POST /auth/refresh', { refresh_token: refreshToken });
  expect(again).toMatchObject({ status: 401, body: { code: 'AUTH_TOKEN_REUSE_DETECTED' } });
});

test('a fault on request meets as many calls as it was asked to', async () => {
  const match = { method: 'GET', path: '/users/*' };
  // oxlint-disable-next-line unicorn/no-thenable -- the service's word for what happens
  await ask('POST /__local/script', { match, times: 2, then: { status: 503 } });
  const calls = [
    await ask('GET /users/me'),
    await ask('GET /users/me'),
    await ask('GET /users/me'),
  ];
  expect(calls.map(({ status }) => status)).toEqual([503, 503, 200]);
});
