import { asObject, optional, required } from '#core/data/json-fields.ts';

/** The description that every backup contains. */
export interface BackupManifest {
  readonly tenantId: string;
  readonly schemaVersion: number;
  readonly appVersion: string | undefined;
  /** In milliseconds since the epoch. */
  readonly createdAt: number;
  /** How many rows there are, by table. */
  readonly rowCounts: Readonly<Record<string, number>>;
  /** The hash of each file, by its path. */
  readonly sha256: Readonly<Record<string, string>>;
}

/** The manifest without the hashes, which the packer adds. */
export function manifestJson(manifest: Omit<BackupManifest, 'sha256'>): object {
  return {
    tenant_id: manifest.tenantId,
    schema_version: manifest.schemaVersion,
    app_version: manifest.appVersion ?? null,
    created_at: new Date(manifest.createdAt).toISOString(),
    row_counts: manifest.rowCounts,
  };
}

/** Throws if the text is no manifest. */
export function readManifest(text: string): BackupManifest {
  const json = asObject(JSON.parse(text));
  const createdAt = Date.parse(required(json, 'created_at', 'text'));
  if (Number.isNaN(createdAt)) throw new TypeError('created_at: expected a time');
  const [counts, hashes] = [required(json, 'row_counts', 'object'), required(json, 'sha256', 'object')];
  return {
    tenantId: required(json, 'tenant_id', 'text'),
    schemaVersion: required(json, 'schema_version', 'number'),
    appVersion: optional(json, 'app_version', 'text'),
    createdAt,
    rowCounts: Object.fromEntries(
      Object.keys(counts).map((name) => [name, required(counts, name, 'number')]),
    ),
    sha256: Object.fromEntries(Object.keys(hashes).map((name) => [name, required(hashes, name, 'text')])),
  };
}
