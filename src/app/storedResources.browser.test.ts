/*
 * Runs the API clients of several features against the test service and checks what they store,
 * return and announce. One sign-in before the first test serves them all, and the service isn't
 * reset in between, so records of earlier tests remain. The tests therefore find their own records
 * by id, or compare answers of the service with each other.
 */
import { service } from '#base/testing/service.ts';
import { beforeAll, expect, test } from 'vitest';
import { subscribeScheduleChanges } from '#features/schedules/scheduleChanges.ts';
import { isStaleEditError } from '#transport/failures/errors.ts';
import { todosApi } from '#features/personal/todos/api.ts';
import { schedulesApi } from '#features/schedules/api.ts';
import { chatApi, chatSessionsApi, chatTurnsApi } from '#features/assistant/chat/api.ts';
import { activityApi } from '#features/profilePage/activity/api.ts';
import { themesApi } from '#features/skins/api.ts';
import { suggestionsApi } from '#features/personal/suggestions/api.ts';
import { hotwordsApi } from '#features/personal/hotwords/api.ts';
import { feedbackApi } from '#features/feedback/api.ts';
import { storeTokens } from '#transport/session/tokens.ts';

beforeAll(async () => storeTokens(await service.signIn()));

test('stores a todo, and rejects a change that is based on an older version', async () => {
  const { todo_id, etag } = await todosApi.createTodo({ title: 'Call Agnes' });
  const done = await todosApi.updateTodo(
    todo_id,
    { title: 'Call Agnes', status: 'completed' },
    etag,
  );
  expect(done).toMatchObject({ status: 'completed', origin: 'user_created' });
  // The update has replaced the version that `etag` names, so this deletion comes too late.
  // Catching the failure turns it into a value to examine; if the deletion succeeded, the next
  // check would fail.
  const late = await todosApi.deleteTodo(todo_id, etag).catch((failure: unknown) => failure);
  expect(isStaleEditError(late)).toBe(true);
  expect(await todosApi.getTodo(todo_id)).toEqual(done);
});

test('lists a reminder until the user has acknowledged it, and announces every change', async () => {
  const changes: string[] = [];
  const unsubscribe = subscribeScheduleChanges(({ type }) => changes.push(type));
  // The year 2090 keeps the reminder in the future. It is due at 14:50, ten minutes before the
  // start at 15:00, and `through` lies nine hours after the start, so the list covers it.
  const content = { title: 'Tea', start_at: '2090-03-05T15:00:00Z', time_zone: 'Europe/Paris' };
  const reminders = [{ remind_at: '2090-03-05T14:50:00Z' }];
  const { schedule_id, etag } = await schedulesApi.createScheduleEvent({ content, reminders });

  const through = '2090-03-06T00:00:00Z';
  // Asks the service anew each time, and keeps only the reminders of this schedule, as the account
  // may have others.
  const upcoming = async () =>
    (await schedulesApi.listUpcomingReminders(through)).items.filter(
      (item) => item.schedule_id === schedule_id,
    );
  const [reminder] = await upcoming();
  expect(reminder).toMatchObject({ title: 'Tea' });
  await schedulesApi.acknowledgeScheduleReminder(
    schedule_id,
    reminder!.reminder_id,
    reminder!.occurrence_id!,
  );
  expect(await upcoming()).toEqual([]);
  // The `etag` from the creation is still accepted here, although the reminder has been
  // acknowledged since.
  await schedulesApi.deleteScheduleEvent(schedule_id, etag);
  // Each of the three changes is announced once and in order, and the listing in between announces
  // nothing.
  expect(changes).toEqual(['saved', 'acknowledged', 'deleted']);
  unsubscribe();
});

test('a question to the assistant creates a thread, even after the access token has expired', async () => {
  // The turn below can complete only if the client sends its request again after this 401.
  await service.script('POST /profile/chat:stream', { status: 401 });
  const pieces: string[] = [];
  const turn = await chatTurnsApi.chatWithProfileStream({
    input: { display_text: 'Tides?', content: [{ type: 'text', text: 'What about the tides?' }] },
    onDelta: (text) => pieces.push(text),
  });
  // The joined pieces must equal the final answer, so the repeated request may neither lose nor
  // double any text.
  expect(pieces.join('')).toBe(turn.answer);
  expect(turn.references[0]).toMatchObject({
    source: 'vorlane_moment',
    source_anchor: { kind: 'moment_transcript' },
  });

  const { items: messages } = await chatSessionsApi.getChatSessionMessages(turn.session_id);
  expect(messages).toMatchObject([
    { role: 'user', input_content: [{ type: 'text' }] },
    { role: 'assistant', content: turn.answer, status: 'completed' },
  ]);
  const renamed = await chatSessionsApi.renameChatSession(turn.session_id, 'The sea');
  // The list must hold the same record that the renaming returned, not just the new title.
  expect((await chatSessionsApi.listChatSessions()).items).toContainEqual(renamed);
});

test('stops a turn of the assistant', async () => {
  const idempotencyKey = 'stopped-1';
  const control = new AbortController();
  // Must come before the question. Otherwise the turn could be completed before it is stopped.
  await service.holdProcessing();
  const turn = chatTurnsApi.chatWithProfileStream({
    input: { display_text: 'Birds?', content: [{ type: 'text', text: 'Where are the birds?' }] },
    idempotencyKey,
    signal: control.signal,
    // Aborts at the first piece of text, when the turn is certain to have begun.
    onDelta: () => control.abort(),
  });
  await expect(turn).rejects.toMatchObject({ name: 'AbortError' });
  // The abort has ended the call on this side, which therefore returned no session. The
  // idempotency key still identifies the turn, and stopping it yields the session's id.
  const sessionId = await chatTurnsApi.stopProfileChat(idempotencyKey);
  await service.release();
  // Item 0 is the question and item 1 the answer. The optional access lets the poll go on while
  // there is no answer yet.
  await expect
    .poll(async () => (await chatSessionsApi.getChatSessionMessages(sessionId!)).items[1]?.status)
    .toBe('stopped');
});

test('returns the activity of the user by day', async () => {
  const time_zone = 'UTC';
  const range = { time_zone, start_day: '2020-01-01', end_day: '2099-12-31' };
  const { days, active_days } = await activityApi.getActivityHeatmap(range);
  // Days without activity are left out, so the number of entries equals the number of active days.
  expect(days).toHaveLength(active_days);
  const { summary, moments } = await activityApi.getActivityDay({ day: days[0]!.day, time_zone });
  // The summary of a single day must agree with its entry in the heatmap, as both are asked for in
  // the same time zone.
  expect(summary).toEqual(days[0]);
  expect(moments).toHaveLength(summary.moment_count);
});

test("answers the requests with which the user's pages open", async () => {
  expect((await themesApi.listThemes()).settings.effective_theme_id).toBe('default');
  expect((await chatApi.getChatStarters()).items).toHaveLength(4);
  expect(await suggestionsApi.getSuggestionEventCursor()).toBeGreaterThan(0n);
  expect((await suggestionsApi.refreshSuggestions()).suggestions).not.toEqual([]);
  // The count is a bigint, and `toBe` would not accept the number 0 for it.
  expect((await chatApi.getProfileChatUsage()).calls).toBe(0n);
  const { hotword_id, etag } = await hotwordsApi.createHotword('Agnes');
  expect(await hotwordsApi.listHotwords()).toMatchObject([{ phrase: 'Agnes' }]);
  await hotwordsApi.deleteHotword(hotword_id, etag);
  const feedback = await feedbackApi.submitFeedback({ category: 'OTHER', content: 'Thanks' });
  expect(feedback).toMatchObject({ category: 'OTHER', status: 'NEW' });
});
