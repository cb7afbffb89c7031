import type { PushOperation as SentOperation } from '#core/sync/sync-messages.ts';
import type { WireRow } from '#core/sync/wire.ts';

export interface PushOperation extends SentOperation {
  /**
   * The change was made for a customer who has since been merged into this one. It only adds values, and replaces none.
   */
  readonly isAddition?: boolean;
}

export interface OperationResult {
  readonly op_id: string;
  readonly status: 'applied' | 'duplicate' | 'conflict' | 'rejected' | 'resolved';
  readonly sync_version?: number;
  readonly code?: string;
  readonly detail?: string;
  /** Columns where the server kept a later value. */
  readonly skipped_fields?: readonly string[];
  readonly server_values?: WireRow;
  readonly server_row?: WireRow;
}
