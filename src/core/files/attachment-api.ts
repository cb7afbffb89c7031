import { fileIn } from '#core/api/answer-file.ts';
import type { ApiClient } from '#core/api/api-client.ts';
import { apiBaseUrlProvider, apiClientProvider } from '#core/api/api-client-provider.ts';
import { ApiError, isOutOfReach, nothingIfUnknown } from '#core/api/api-error.ts';
import { unhurried } from '#core/api/api-request.ts';
import { addressOpener } from '#core/api/open-address.ts';
import { url } from '#core/api/url.ts';
import { asObject, InvalidAnswerError, optional } from '#core/data/json-fields.ts';
import { objectOf } from '#core/data/json-values.ts';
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
  /** Ends once the server has said that it has the file. */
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
      const read = (answer: unknown) => fileNamedIn(answer) === id;
      const request = { method: 'POST', path, id, body, timeout: UPLOAD_TIMEOUT, read } as const;
      const isTold = await client.call(request).catch((error: unknown) => {
        if (isOutOfReach(error)) return false;
        throw error;
      });
      if (isTold || (await isOnServer(id))) return;
      // The server can be reached, but something on the way does not let this file through. Others may pass.
      throw new ApiError('server', 'file_not_received');
    },

    async download(id, variant) {
      const { url: full, thumbnail } = await addressesOf(id);
      const address = variant === 'thumb' ? thumbnail : full;
      return address ? fileIn(await open(address)) : undefined;
    },
  };

  function addressesOf(id: string) {
    return client.call({ path: url`/api/v1/attachments/${id}`, ...unhurried, read: readAddresses });
  }

  async function isOnServer(id: string): Promise<boolean> {
    const known = await addressesOf(id).catch(nothingIfUnknown);
    return known !== undefined;
  }
}

/** Which file the server says it has received. Some servers say nothing. */
function fileNamedIn(value: unknown): unknown {
  const answer = objectOf(value);
  return answer.id ?? objectOf(answer.data).id;
}

function readAddresses(value: unknown) {
  const answer = asObject(value);
  if (!('url' in answer)) throw new InvalidAnswerError('expected an address');
  return { url: optional(answer, 'url', 'text'), thumbnail: optional(answer, 'thumbnail_url', 'text') };
}

export function extensionOf(mime: string): string {
  const extensions: Readonly<Record<string, string>> = {
    'image/png': 'png',
    'image/webp': 'webp',
    'application/pdf': 'pdf',
  };
  return extensions[mime] ?? 'jpg';
}
