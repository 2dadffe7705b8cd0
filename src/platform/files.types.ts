/** A file on the phone, as the camera and the pickers hand it out. */
export interface FilePart {
  uri: string;
  type: string;
  name: string;
}
