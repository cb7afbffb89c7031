/**
 * This page cannot use the device: another page has it or took it over, or the host does not answer. Interrupted calls may or
 * may not have been carried out, but the host undoes an open transaction.
 */
export class DeviceLostError extends Error {
  override name = 'DeviceLostError';
  readonly reason: keyof typeof messages;

  constructor(reason: keyof typeof messages) {
    super(messages[reason]);
    this.reason = reason;
  }
}

const messages = {
  locked: 'This page was not opened by the address that lets in',
  openElsewhere: 'Another page has the device',
  takenOver: 'Another page has taken the device over',
  gone: 'The connection to the device was lost; whether the last call was carried out is not known',
  transaction: 'The connection to the device was lost during a transaction, which was undone',
};
