/** The environment record: every value is a setting, none is shown to a user. */
export interface Ambiente {
  production: boolean;
  /** Base address of the REST API. */
  api: string | null;
  /** The product's public web address. */
  dominio?: string;
  app: { versao: string };
  firebase: {
    apiKey: string;
    projectId: string;
    authDomain?: string;
    storageBucket?: string;
    messagingSenderId?: string;
    appId?: string;
    /** Base address of the functions endpoint; without it functions are called through the functions client. */
    functionsURL?: string;
  };
  /** Address of the local back end ("http://host:port"), which then stands in for documents, identity and files. */
  emulador?: string;
  /** Public key of web push. */
  firebaseWebPush?: string;
  chaveRecaptcha?: string;
  googleApiKey?: string;
}
