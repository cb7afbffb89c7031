import type { PushOperation as SentOperation } from '#core/sync/sync-messages.ts';
import type { WireRow } from '#core/sync/wire.ts';

export interface PushOperation extends SentOperation {
  /** It was made for a customer who is one with this one now: it adds to what stands here, whoever wrote that when. */
  readonly isAddition?: boolean;
}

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
