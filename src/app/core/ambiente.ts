/** The environment record: every value is a setting, none is shown to a user. */
export interface Ambiente {
  production: boolean;
  /** Base address of the REST API. */
  api: string | null;
  /** The product's public web address. */
  dominio?: string;
  /** Host names of the product itself; any other is looked up as an establishment's own. */
  hostsProprios?: string[];
  /** The people behind the app, for its about page: logo address, contact address, footer text. */
  empresa?: { logo?: string; email?: string; rodape?: string };
  /** Picture that shared links show where an establishment has none. */
  imagemDivulgacao?: string;
  app: {
    versao: string;
    /** Name of a test environment, shown on every screen. */
    ambiente?: string;
    /** Profile id under which the app store's reviewers sign in. */
    contaRevisao?: string;
  };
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
  /** The platform's own Pix key, the 14 digits of its company number, for establishments whose boleto is overdue. */
  chavePixPlataforma?: string;
  googleApiKey?: string;
  /** Web address of the map that shows where an establishment is. */
  enderecoMapas?: string;
}
