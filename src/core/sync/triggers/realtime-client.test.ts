/*
 * Drives a `RealtimeClient` with a stub API and a fake socket to see how it treats a server that
 * falls silent. The stub hands out the channel settings, `connect` opens the socket with them, and
 * the tests then count silence reports and opened sockets. Where waits matter, fake timers let
 * minutes pass at once. Each test ends with `disconnect`, which also drops a pending retry.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { ApiClient } from '#core/api/api-client.ts';
import { ApiError } from '#core/api/api-error.ts';
import { answerTo } from '#core/api/own-answer.ts';
import { RealtimeClient } from './realtime-client.ts';

afterEach(() => {
  vi.useRealTimers();
});

it.each([
  ['answers when it is asked', true, 0],
  ['does not answer on a line that nobody closed', false, 1],
])('notices in minutes whether a silent server %s', async (_case, answers, noticed) => {
  vi.useFakeTimers();
  const config = { enabled: true, key: 'k', host: 'shop.example', channel: 'shop' };
  const api = {
    call: async (request) => answerTo(request, { data: config, auth: 'proof' }),
  } as ApiClient;
  const hear = (event: string, data = {}) => socket.onmessage?.({ data: JSON.stringify({ event, data }) });
  const socket = {
    onmessage: undefined as ((message: { data: string }) => void) | undefined,
    // The pong arrives while `send` is still running, so the client must have set its answer limit
    // before it sends the ping.
    send: (frame: string) => answers && frame.includes('pusher:ping') && hear('pusher:pong'),
    close() {},
  };
  const onSilence = vi.fn();
  const openSocket = vi.fn(() => socket as unknown as WebSocket);
  const client = new RealtimeClient({ api, openSocket, onSilence, onNudge() {}, onChange() {} });
  client.connect();
  // Lets the settings arrive and the socket get its `onmessage`; a greeting sent earlier would
  // reach nobody.
  await vi.advanceTimersByTimeAsync(0);
  hear('pusher:connection_established', { activity_timeout: 60 });
  // The ping goes out at 60 s and the limit for its answer ends at 90 s. A retry follows 1 to 1.5
  // s later, so the second socket is open by 100 s, but its own 10 s for a greeting are not over.
  await vi.advanceTimersByTimeAsync(100_000);
  expect(onSilence).toHaveBeenCalledTimes(noticed);
  expect(openSocket).toHaveBeenCalledTimes(1 + noticed);
  client.disconnect();
});

it('says so when the server does not answer from the start', async () => {
  const onSilence = vi.fn();
  const call = async () => Promise.reject(new ApiError('timeout', 'timeout'));
  const others = { openSocket: vi.fn(), onNudge() {}, onChange() {} };
  const client = new RealtimeClient({ api: { call } as unknown as ApiClient, onSilence, ...others });
  client.connect();
  await vi.waitFor(() => expect(onSilence).toHaveBeenCalled());
  client.disconnect();
});

it('opens another channel in place of one that carries nothing, and fetches meanwhile what it would announce', async () => {
  vi.useFakeTimers();
  const config = { enabled: true, key: 'k', host: 'shop.example', channel: 'shop' };
  const api = { call: async (request) => answerTo(request, { data: config }) } as ApiClient;
  const openSocket = vi.fn(() => ({ close() {} }) as unknown as WebSocket);
  const onSilence = vi.fn();
  const client = new RealtimeClient({ api, openSocket, onSilence, onNudge() {}, onChange() {} });
  client.connect();
  // No greeting by 10 s means one report of silence, and the second socket opens by 11.5 s. That
  // one would be given up after 21 s at the earliest.
  await vi.advanceTimersByTimeAsync(12_000);
  expect([openSocket, onSilence].map(({ mock }) => mock.calls.length)).toEqual([2, 1]);
  client.disconnect();
});
