import { bytesOf } from '#core/api/answer-parts.ts';
import type { ApiClient } from '#core/api/api-client.ts';
import { apiBaseUrlProvider, apiClientProvider } from '#core/api/api-client-provider.ts';
import { addressOpener } from '#core/api/open-address.ts';
import { url } from '#core/api/url.ts';
import { asObject, optional } from '#core/data/json-fields.ts';
import { service } from '#core/providers/index.ts';
import type { AttachmentVariant } from './attachment-vault.ts';
import type { PickedFile } from './images/prepare-image.ts';
import type { Bytes } from './seal.ts';

/** A file on its way to the server. */
export interface FileUpload {
  /** The attachment's id. The server uses it to recognise a repeated upload. */
  readonly id: string;
  readonly path: string;
  /** Form fields that are sent before the file, in this order. */
  readonly fields: Readonly<Record<string, string>>;
}

export interface AttachmentApi {
  upload(upload: FileUpload, file: PickedFile): Promise<void>;
  /** Undefined if the server has no such file. */
  download(id: string, variant: AttachmentVariant): Promise<Bytes | undefined>;
}

/** Long, as a photo can take its time on a weak network. */
const UPLOAD_TIMEOUT = 120_000;

export const attachmentApiProvider = service('attachmentApi', (ref) =>
  createAttachmentApi(ref.watch(apiClientProvider), ref.watch(apiBaseUrlProvider)),
);

export function createAttachmentApi(client: ApiClient, baseUrl: string, transport = fetch): AttachmentApi {
  const open = addressOpener(client, baseUrl, transport);
  return {
    async upload({ id, path, fields }, { bytes, mime }) {
      const body = new FormData();
      for (const [name, value] of Object.entries(fields)) body.append(name, value);
      body.append('file', new File([bytes.slice()], `${id}.${extensionOf(mime)}`, { type: mime }));
      await client.send({ method: 'POST', path, id, body, timeout: UPLOAD_TIMEOUT });
    },

    async download(id, variant) {
      const answer = asObject((await client.call({ path: url`/api/v1/attachments/${id}` })) ?? {});
      const address = optional(answer, variant === 'thumb' ? 'thumbnail_url' : 'url', 'text');
      if (!address) return undefined;
      return bytesOf(await open(address));
    },
  };
}

function extensionOf(mime: string): string {
  const extensions: Readonly<Record<string, string>> = {
    'image/png': 'png',
    'image/webp': 'webp',
    'application/pdf': 'pdf',
  };
  return extensions[mime] ?? 'jpg';
}
