import { expect, it } from 'vitest';
import type { ApiClient } from '#core/api/api-client.ts';
import { createAttachmentApi } from './attachment-api.ts';

it.each([
  ['https://shop.example/files/a?proof=1', 'the server, told who asks'],
  ['/files/a', 'the server, told who asks'],
  ['https://files.example/a', 'anybody'],
  ['https://shop.example.evil.example/a', 'anybody'],
  ['https://shop.example@evil.example/a', 'anybody'],
  ['http://shop.example/a', 'anybody'],
])('tells only the server itself who asks: %s', async (url, asked) => {
  const client: ApiClient = {
    call: async () => ({ url }),
    send: async () => new Response('the server, told who asks'),
  };
  const transport = async () => new Response('anybody');
  const bytes = await createAttachmentApi(client, 'https://shop.example/api/v1', transport).download(
    'a',
    'full',
  );
  expect(new TextDecoder().decode(bytes)).toBe(asked);
});
