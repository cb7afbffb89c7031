/** A payment that was recorded, with the number that it got. */
export interface RecordedPayment {
  readonly id: string;
  readonly number: string;
}
