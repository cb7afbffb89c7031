import type { PushOperation } from '#core/sync/sync-api.ts';
import type { WireRow } from '#core/sync/wire.ts';

export type { PushOperation };

/** What the device is told of one of its operations. */
export interface OperationResult {
  readonly op_id: string;
  readonly status: 'applied' | 'duplicate' | 'conflict' | 'rejected' | 'resolved';
  readonly sync_version?: number;
  readonly code?: string;
  readonly detail?: string;
  /** Columns that keep a later value. */
  readonly skipped_fields?: readonly string[];
  readonly server_values?: WireRow;
  readonly server_row?: WireRow;
}
