/*
 * Checks which addresses are fetched through the API client and which through the plain transport.
 * The two answer with different texts, so the downloaded bytes tell which one was used.
 */
import { expect, it } from 'vitest';
import type { ApiClient } from '#core/api/api-client.ts';
import { answerTo } from '#core/api/own-answer.ts';
import { createAttachmentApi } from './attachment-api.ts';

// Scheme and host must both match: plain http counts as another server, and what precedes an `@`
// is user information, not the host.
it.each<[url: string, asked: string, server?: string]>([
  ['https://shop.example/files/a?proof=1', 'the server, told who asks'],
  ['/files/a', 'the server, told who asks'],
  ['/files/a', 'the server, told who asks', 'https://example.com/shop'],
  ['https://files.example/a', 'anybody'],
  ['https://shop.example.evil.example/a', 'anybody'],
  ['https://shop.example@evil.example/a', 'anybody'],
  ['http://shop.example/a', 'anybody'],
])(
  'tells only the server itself who asks: %s',
  async (url, asked, server = 'https://shop.example/api/v1') => {
    const client: ApiClient = {
      call: async (request) => answerTo(request, { url }),
      send: async () => new Response('the server, told who asks'),
    };
    const transport = async () => new Response('anybody');
    const bytes = await createAttachmentApi(client, server, transport).download('a', 'full');
    expect(new TextDecoder().decode(bytes)).toBe(asked);
  },
);
