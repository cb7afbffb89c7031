/** A payment as it stands in the books. */
export interface RecordedPayment {
  readonly id: string;
  readonly number: string;
}
