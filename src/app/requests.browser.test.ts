/*
 * Checks how the API modules translate their arguments into requests: method and path, query, and
 * body. A test scripts the reply of the simulated service, calls one API function and compares the
 * recorded requests with the expected one. The service is reset before each test, since the
 * comparison covers the whole list of requests and leftovers would make it fail.
 */
import { service } from '#base/testing/service.ts';
import { beforeEach, expect, test } from 'vitest';
import { suggestionsApi } from '#features/personal/suggestions/api.ts';
import { todosApi } from '#features/personal/todos/api.ts';
import { announcementsApi } from '#features/announcements/api.ts';
import { schedulesApi } from '#features/schedules/api.ts';
import { chatSessionsApi } from '#features/assistant/chat/api.ts';
import { chatArtifactsApi } from '#features/assistant/artifacts/api.ts';
import { themesApi } from '#features/skins/api.ts';
import { feedbackApi } from '#features/feedback/api.ts';

beforeEach(() => service.reset());

/**
 * Query values are strings, and the dot is part of the key: page(20) is { 'page.limit': '20' },
 * not a nested object.
 */
const page = (limit: number) => ({ 'page.limit': String(limit) });

test.each([
  ['GET /suggestions', () => suggestionsApi.listSuggestions(), page(20)],
  ['GET /suggestions', () => suggestionsApi.listSuggestions({ limit: 500 }), page(100)],
  [
    'GET /suggestions',
    () =>
      suggestionsApi.listSuggestions({
        kind: 'user_todo',
        moment_id: 3,
        hotword_source: 'chat',
        limit: 0,
      }),
    {
      kind: 'SUGGESTION_KIND_USER_TODO',
      moment_id: '3',
      hotword_source: 'HOTWORD_SUGGESTION_SOURCE_CHAT',
      ...page(1),
    },
  ],
  [
    'GET /suggestions',
    () => suggestionsApi.listSuggestions({ suggestion_ids: ['a'], limit: 5 }),
    { suggestion_ids: 'a' },
  ],
  [
    'GET /todos',
    () => todosApi.listTodos({ status: 'pending', page_token: 't' }),
    { status: 'USER_TODO_STATUS_PENDING', ...page(20), 'page.page_token': 't' },
  ],
  [
    'GET /announcements',
    () => announcementsApi.listAnnouncements({ page_token: 't' }),
    { platform: 'ANNOUNCEMENT_PLATFORM_WEB', 'page.pageToken': 't', ...page(20) },
  ],
  [
    'GET /schedules',
    () =>
      schedulesApi.listScheduleEvents({
        starts_before: '2026-03-05T09:00:00Z',
        statuses: ['done'],
      }),
    {
      startsBefore: '2026-03-05T09:00:00Z',
      'statuses[]': 'SCHEDULE_EVENT_STATUS_DONE',
      ...page(50),
    },
  ],
  ['GET /profile/chat/sessions', () => chatSessionsApi.listChatSessions(), {}],
  [
    'GET /profile/chat/sessions',
    () => chatSessionsApi.listChatSessions('', '', true),
    { include_archived: 'true' },
  ],
])('%s sends the expected query', async (call, ask, query) => {
  // The reply has to be scripted before the call, because the request is sent as soon as `ask`
  // runs.
  await service.script(call, { status: 200, body: {} });
  await ask();
  // Comparing the whole array also proves that exactly one request was sent. Other fields of the
  // request may vary, but the query must match completely, so an additional parameter fails the
  // test.
  expect(await service.requests()).toEqual([expect.objectContaining({ call, query })]);
});

/**
 * The space in the ID shows that it is encoded in the path, as t%201, but stays as it is in the
 * body.
 */
const todo = { todoId: 't 1' };
const session = { sessionId: 's' };

test.each([
  [
    'PUT /todos/t%201',
    todo,
    () => todosApi.updateTodo('t 1', { title: 'Call', due_at: 'soon' }, '3'),
    {
      todoId: 't 1',
      content: { title: 'Call' },
      status: 'USER_TODO_STATUS_PENDING',
      expectedEtag: '3',
    },
  ],
  [
    'POST /announcements/a:read',
    {},
    () => announcementsApi.markAnnouncementRead('a', 'web'),
    { platform: 'ANNOUNCEMENT_PLATFORM_WEB' },
  ],
  [
    'POST /profile/chat/sessions/s:rename',
    { session },
    () => chatSessionsApi.renameChatSession('s', 'New'),
    { title: 'New' },
  ],
  [
    'PATCH /profile/chat/artifacts/a',
    { artifact: { artifactId: 'a' } },
    () =>
      chatArtifactsApi.updateProfileChatArtifact('a', { base_revision: 2, source: '', title: '' }),
    { base_revision: '2', source: '' },
  ],
  [
    'PATCH /themes/settings',
    { settings: { effectiveThemeId: 'ink' } },
    () => themesApi.updateThemeSettings({ appearance: 'dark' }),
    {
      appearance: 'THEME_APPEARANCE_DARK',
      supportedThemeIds: expect.arrayContaining(['default', 'dunhuang']),
    },
  ],
  [
    'POST /feedback',
    { feedback: { id: 1 } },
    () => feedbackApi.submitFeedback({ category: 'BUG', content: 'No sound' }),
    expect.objectContaining({
      category: 'FEEDBACK_CATEGORY_BUG',
      contact: '',
      page: expect.any(String),
    }),
  ],
])('%s sends the expected body', async (call, reply, ask, body) => {
  await service.script(call, { status: 200, body: reply });
  await ask();
  expect(await service.requests()).toEqual([expect.objectContaining({ call, body })]);
});

test('rejects invalid dates without sending a request', async () => {
  const content = { title: 'Tea', start_at: 'noon', time_zone: 'Europe/Paris' };
  await expect(schedulesApi.createScheduleEvent({ content })).rejects.toThrow(
    'schedule start_at is required',
  );
  await expect(schedulesApi.listUpcomingReminders('soon')).rejects.toThrow(
    'reminder through is required',
  );
  expect(await service.requests()).toEqual([]);
});
